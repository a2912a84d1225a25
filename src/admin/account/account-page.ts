import { ElementRef, Injectable, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { showAsPanel } from '@core/ui/panel';
import { CLOUD_PAGE, CloudPage } from '@core/visit';
import { WayBack } from '@core/way-back';

/**
 * True in a frame of a page of the same host. What other pages hand over may be anybody's; reading the address
 * of one throws.
 */
export function isFramedBySameHost(): boolean {
  try {
    return window.parent !== window && window.parent.location.host === location.host;
  } catch {
    return false;
  }
}

/**
 * The pages of the signed-in user stand by themselves, in a frame of the site tiles or, opened from the
 * dashboard, as a panel in the middle of its screen.
 */
@Injectable()
export class AccountPage extends CloudPage {
  private readonly wayBack = inject(WayBack);

  /** The page around the frame has the header. So the page itself says what it is called: `heading`. */
  readonly isEmbedded = signal(false);
  /** A panel for lists, which need less room than the drawings of devices. */
  isNarrow = false;
  private isPanel = false;

  constructor() {
    super();
    const page: HTMLElement = inject(ElementRef).nativeElement;
    page.addEventListener('ionViewWillEnter', () => showAsPanel(this.isPanel, this.isNarrow));
    page.addEventListener('ionViewWillLeave', () => showAsPanel(false));
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((query) => {
        if (query.get('CPYH') === 'T') this.isEmbedded.set(true);
        if (query.get('desktop') === '1') this.isPanel = true;
      });
  }

  back(): void {
    this.wayBack.to(this.isPanel ? '/new-desktop' : '/home-page');
  }
}

/** For the `providers` of such a page. */
export const ACCOUNT_PAGE = [
  CLOUD_PAGE,
  AccountPage,
  { provide: CloudPage, useExisting: AccountPage },
];
