import { Injectable } from '@angular/core';
import { CLOUD_FORM_SCHEME, HOUSE_PORT } from '@settings';
import { Peer } from '@core/device';
import { REQUESTAUTHCODE, authcodes } from '@core/transport/authcodes';
import { cloudHost } from '@core/transport/cloud-host';
import { PendingRequest } from '@core/transport/http';
import { RELOGIN, parseLocalHouseResponse } from '@core/transport/replies';
import { leaveForSignIn } from '@core/transport/transport.service';

const TIMEOUT_MS = 15_000;

/**
 * The cloud keeps a copy of each controller's names. It drops one at a message in the form that devices
 * take, at their port, also for a controller that was reached on the local network.
 */
@Injectable()
export class NameCacheClearService {
  async clear({ series }: Peer): Promise<void> {
    const code = authcodes.greenhouse.get();
    const { text, headers } = await new PendingRequest({
      url: formEndpoint(),
      body: new URLSearchParams({ rq: `905#1#${series}_010_ui_nameconfig`, sn: '' }),
      headers: { authcode: code },
      credentials: true,
      timeoutMs: TIMEOUT_MS,
    }).answer;
    const reply = parseLocalHouseResponse(text);
    if (reply === RELOGIN) leaveForSignIn(`访问错误，需要重新签到:${text}`);
    const renewed = headers.get('authcode');
    const isGranted = code !== '' && code !== 'null' && code !== REQUESTAUTHCODE;
    if (isGranted && renewed && renewed !== 'null') authcodes.greenhouse.set(renewed);
    if (reply.startsWith('error')) throw reply;
  }
}

function formEndpoint(): string {
  // A page served securely may ask nothing else.
  const scheme = CLOUD_FORM_SCHEME || (location.protocol === 'https:' ? 'https' : 'http');
  const { hostname } = new URL(`${scheme}://${cloudHost()}`);
  return `${scheme}://${hostname}:${HOUSE_PORT}/request`;
}
