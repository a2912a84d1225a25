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
 * A page's files come when it is first opened. They don't without a network, nor when the server has got a new
 * version of the app since this one was loaded: its files have other names. Then the app loads itself anew, at the
 * page that was asked for; edits of a configuration survive that.
 */
@Injectable({ providedIn: 'root' })
class MissingPages {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly document = inject(DOCUMENT);
  private readonly message = inject(AlertToastPresenter);
  private readonly uis = textsOf(texts);

  /** Of the newest navigation: whoever has gone elsewhere meanwhile is left alone. */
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
    // Some browsers ask only once for a file that did not come: for them, too, the app has to begin anew.
    const [page = ''] = url.split('?');
    const isStale = served !== versionOf(this.document) || this.missing.has(page);
    this.missing.add(page);

    // Where a first page doesn't come although the app has just begun anew, that would never end.
    if (served && isStale && !(isFirst && isReloaded())) {
      void this.message.toast(this.uis.renewed);
      // What a device is being told ends with this document.
      await globalThis.allChangesEnded?.();
      if (this.newest === id) renew();
      return;
    }
    const why = served ? this.uis.failed : this.uis.noNetwork;
    if (!isFirst) void this.message.toast(why);
    // There is nothing else on the screen.
    else if (await this.message.OkCancel(why, this.uis.again)) renew();
  }

  /** Nothing when the server can't be reached; a hotspot's own page doesn't count as an answer. */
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

/** The first file of the app: its name changes with any other file of it. */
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
