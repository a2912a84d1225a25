import { DOCUMENT, Location } from '@angular/common';
import { EnvironmentProviders, Injectable, inject, provideAppInitializer } from '@angular/core';
import { NavigationError, NavigationStart, Router } from '@angular/router';
import { TextSection, textsOf } from '@core/i18n/language';
import { AlertToastPresenter } from '@core/ui/alert-toast-presenter';

const texts = {
  noNetwork: [
    '没有网络，页面打不开。网络恢复后请再试一次',
    "No network: the page can't be opened. Try again when it is back",
  ],
  renewed: ['系统已更新，正在重新载入', 'There is a new version. It is being loaded'],
  failed: ['页面打不开，请再试一次', "The page can't be opened. Please try again"],
  again: ['重新载入？', 'Load it again?'],
} as const satisfies TextSection;

const TIME_LIMIT_MS = 10_000;

/**
 * Explains why a page can't be opened. A page's files are loaded when it is first opened. That fails without a network,
 * and also when the server has a newer version of the app, whose files have other names. Then the app reloads itself
 * at the page that was asked for. Edits of a configuration survive that.
 */
@Injectable({ providedIn: 'root' })
class MissingPages {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly document = inject(DOCUMENT);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(texts);

  /** The newest navigation. After an older one has failed nothing is done: the user has gone elsewhere. */
  private newest = 0;
  private readonly missing = new Set<string>();

  watch(): void {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) this.newest = event.id;
      if (event instanceof NavigationError) void this.explain(event);
    });
  }

  private async explain({ id, url }: NavigationError): Promise<void> {
    const isFirst = this.router.lastSuccessfulNavigation() === null;
    const takesPlace = isFirst || !!this.router.currentNavigation()?.extras.replaceUrl;
    const renew = () => {
      if (takesPlace) this.location.replaceState(url);
      else this.location.go(url);
      this.document.location.reload();
    };

    const served = await this.servedVersion();
    if (this.newest !== id) return;
    // Some browsers never ask again for a file that failed once. A second failure also takes a reload.
    const [page = ''] = url.split('?');
    const isStale = served !== versionOf(this.document) || this.missing.has(page);
    this.missing.add(page);

    // If the first page fails right after a reload, another reload would lead to an endless loop.
    if (served && isStale && !(isFirst && isReloaded())) {
      void this.message.toast(this.uis.renewed);
      // A reload would cut off messages that are on their way to a device.
      await globalThis.allChangesEnded?.();
      if (this.newest === id) renew();
      return;
    }
    const why = served ? this.uis.failed : this.uis.noNetwork;
    if (!isFirst) void this.message.toast(why);
    // Without a first page the screen is empty, so the user is asked.
    else if (await this.message.OkCancel(why, this.uis.again)) renew();
  }

  /** Resolves to undefined when the server can't be reached, or when a hotspot's own page answers in its place. */
  private async servedVersion(): Promise<string | undefined> {
    try {
      const signal = AbortSignal.timeout(TIME_LIMIT_MS);
      const response = await fetch(this.document.baseURI, { cache: 'no-cache', signal });
      const text = response.ok ? await response.text() : '';
      return versionOf(new DOMParser().parseFromString(text, 'text/html'));
    } catch {
      return undefined;
    }
  }
}

/** Returns the name of the app's main file, which changes whenever any file of the app does. */
function versionOf(page: Document): string | undefined {
  const main = page.querySelector('app-root ~ script[type=module][src]');
  return main?.getAttribute('src') ?? undefined;
}

function isReloaded(): boolean {
  const [navigation] = performance.getEntriesByType('navigation');
  return (navigation as PerformanceNavigationTiming | undefined)?.type === 'reload';
}

export function explainMissingPages(): EnvironmentProviders {
  return provideAppInitializer(() => inject(MissingPages).watch());
}
