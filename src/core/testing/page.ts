/*
 * Builds the injector entries with which the logic of a page runs in a test. The route carries the
 * query parameters of `device`, the presenter writes into `said`, and the session and the
 * transport are the real classes.
 */
import { ElementRef, Provider } from '@angular/core';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { of } from 'rxjs';
import { Device, deviceQueryParams } from '../device';
import { NameConfigService } from '../services/name-config';
import { HouseSession } from '../session/house-session';
import { TransportService } from '../transport/transport.service';
import { AlertToastPresenter } from '../ui/alert-toast-presenter';
import { WayBack } from '../way-back';
import { ZONE } from './service';

/**
 * Provides all that a `DevicePage` injects, to test logic that works in one. `said` collects what the user is
 * told; every question is answered with yes.
 */
export function pageProviders(said: string[] = [], device: Device = ZONE): Provider[] {
  const query = convertToParamMap(deviceQueryParams(device));
  // Of several texts the last one is kept, so a call has to bring at least one.
  const note = (...texts: string[]) => said.push(texts.at(-1)!);
  const route = { snapshot: { queryParamMap: query, data: {} }, queryParamMap: of(query) };
  const presenter = {
    toast: note,
    // Hands on the text alone, since `note` would keep a second argument in its place.
    toastWithSeconds: (text: string) => note(text),
    mention: note,
    OkCancel: async () => true,
  };
  // The factories run inside the injector, so these classes can call `inject`, and each injector
  // gets instances of its own.
  return [
    { provide: HouseSession, useFactory: () => new HouseSession() },
    { provide: ElementRef, useValue: { nativeElement: new EventTarget() } },
    { provide: ActivatedRoute, useValue: route },
    { provide: NavController, useValue: {} },
    { provide: WayBack, useValue: {} },
    { provide: NameConfigService, useValue: { AndLoadNameConfig: async () => undefined } },
    { provide: TransportService, useFactory: () => new TransportService() },
    { provide: AlertToastPresenter, useValue: presenter },
  ];
}
