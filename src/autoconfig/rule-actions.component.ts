// For pages that are being built right now: goes once they import it from core.
export * from '@core/ui/rule-actions.component';
