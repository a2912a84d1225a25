import { Injectable, computed, inject, signal } from '@angular/core';
import { MemoryValues } from '@core/canvas/screen-file';
import { isErrorReply } from '@core/codec/packed-message';
import { Device, isSameDevice } from '@core/device';
import { Refusal, failureText } from '@core/failure';
import { common } from '@core/i18n/common';
import { textsOf } from '@core/i18n/language';
import { Asker, Polling } from '@core/polling';
import { ZoneDetail, readZoneDetail } from '@core/services/zone-detail';
import { SerialDetailQueryService } from '@core/services/zone-queries';
import { lastDevice } from '@core/session/last-device';
import { TransportService } from '@core/transport/transport.service';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';
import { zoneVariables } from './memory-variables';
import { PageTrace } from './page-trace';
import { device_detail } from './house-detail.texts';
import { isZoneText, zoneCache } from './zone-cache';

const EVERY_MS = 15_000;
const GROUP = 'house-detail';

/** One zone's live state, asked for again and again while its page is shown. */
@Injectable()
export class ZoneLive {
  private readonly transport = inject(TransportService);
  private readonly query = inject(SerialDetailQueryService);
  private readonly message = inject(AlertToastPresenter);
  private readonly trace = inject(PageTrace);
  private readonly uis = textsOf(device_detail);

  private device?: Device;
  /** The state as the controller sent it, for other pages to show until they have asked for it themselves. */
  readonly text = signal('');
  private readonly detail = signal<ZoneDetail | undefined>(undefined);
  /** Undefined until the zone's state is known. */
  readonly values = signal<MemoryValues | undefined>(undefined);
  /** True when a query has failed and no earlier state is known. */
  readonly failed = signal(false);
  readonly status = computed(() => statusText(this.detail()));

  /** Why the next query is sent, for the trace. */
  private source = '';
  private readonly polling = new Polling({
    everyMs: EVERY_MS,
    ask: (asker) => this.ask(asker),
    take: (reply) => this.take(reply),
    fail: (failure, isNews) => this.fail(failure, isNews),
  });
  /** True when the controller has not confirmed the shown values for some time. */
  readonly isOld = computed(() => !!this.values() && this.polling.isOld());

  /** Shows the last state that the app has seen of the zone, or else the one that another page has handed over. */
  open(device: Device, handedOver: string | null): void {
    this.pause();
    const text = zoneCache.read(device) ?? handedOver;
    const isKnown = isZoneText(text);
    if (!this.device || !isSameDevice(device, this.device)) {
      this.polling.forget(isKnown && !zoneCache.isFresh(device));
      this.detail.set(undefined);
      this.values.set(undefined);
      this.text.set('');
    }
    this.device = device;
    this.failed.set(false);
    if (!isKnown) return;
    try {
      this.show(text);
      this.keep(text);
    } catch (error) {
      console.error('显示温室详情缓存失败:', error);
    }
  }

  /** Asks at once, or after the usual interval when the known state is still fresh. */
  resume(): void {
    if (!this.device) return;
    const known = this.values() !== undefined;
    const fresh = known && zoneCache.isFresh(this.device);
    this.source = fresh ? 'interval-refresh' : known ? 'stale-cache-timeout' : 'initial-no-data';
    this.polling.start(fresh ? EVERY_MS : 0);
  }

  pause(): void {
    this.polling.stop();
    this.transport.cancelRequestGroup(GROUP);
  }

  refresh(): void {
    this.source = 'manual-refresh';
    this.polling.refresh();
  }

  /** A command needs a moment before the controller reports what it did. */
  refreshIn(ms: number): void {
    this.pause();
    this.source = 'manual-refresh';
    this.polling.start(ms);
  }

  private async ask(asker: Asker): Promise<string> {
    const device = this.device!;
    const { series, serial } = device;
    const about = { series, serial, source: this.source };
    this.source = 'interval-refresh';
    this.trace.log('s310-start', about);
    try {
      const reply = await this.query.inquiry(asker(device), { group: GROUP });
      const responseOk = isZoneText(reply.slice(1));
      this.trace.log('s310-end', { ...about, transportOk: true, responseOk });
      return reply;
    } catch (failure) {
      this.trace.log('s310-end', { ...about, transportOk: false, error: failureText(failure) });
      throw failure;
    }
  }

  private take(reply: string): void {
    const text = isErrorReply(reply) ? reply : reply.slice(1);
    if (!isZoneText(text)) throw new Refusal('', text);
    this.failed.set(false);
    this.show(text);
    this.keep(text, Date.now());
  }

  private fail(failure: unknown, isNews: boolean): void {
    if (!this.values()) this.failed.set(true);
    if (!isNews) return;
    const { queryError, communicationError } = this.uis;
    const told = failure instanceof Refusal ? queryError : communicationError;
    void this.message.toast(told + failureText(failure));
  }

  private show(text: string): void {
    const detail = readZoneDetail(text);
    this.detail.set(detail);
    this.values.update((before) => zoneVariables(detail, before));
  }

  private keep(text: string, time?: number): void {
    zoneCache.store(this.device!, text, time);
    this.text.set(text);
    lastDevice.keepData(text);
  }
}

/** Returns a text such as "[自动][在线]". Codes that the app does not know are shown as they are. */
function statusText(detail: ZoneDetail | undefined): string {
  if (!detail) return '';
  const uis = textsOf(common);
  const modes: Record<string, string> = { 0: uis.auto, 1: uis.muanal, 2: uis.half_auto };
  const states: Record<string, string> = { 0: uis.offline, 1: uis.online };
  const { mode, communication } = detail;
  return `[${modes[mode] ?? mode}][${states[communication] ?? communication}]`;
}
