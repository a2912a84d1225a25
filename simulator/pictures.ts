/*
 * Serves the few assets that the sample screens refer to, from constants in memory. The lookup
 * tries the encoded images first and then the one HTML page, and hands back a media type with a
 * body, or undefined.
 */
import { Buffer } from 'node:buffer';

/** Pictures that the sample screens show: a lamp on and off, and a turning fan. */
const PICTURES: Readonly<Record<string, string>> = {
  'on.png':
    'iVBORw0KGgoAAAANSUhEUgAAACgAAAAoCAYAAACM/rhtAAABFklEQVR42tXYMQ6DIBQGYHfv0oHjeALXDpyKezB15AydmtALEIvJG14MqFSE/w3/0mj58lCEN7w/3wE5V25WMTrGxLgYHxMonn4zdI1qBRxpwHXwpTCO7h3vAmqqzHIxnv6rGnCdHpsb8PF67mYHas9M/RFuomeqCFWADTTGX8C5FuwEdC4FTnfhdpDTWaDaTmttXAYZUs9kCmhb4DJIewTULXEZpM4BR77OtcIlkJ4v5t2rd1RFDnS9cAmk2wJVz+plqqg4UAMCNQea3rgE0nCgAwQ6DvSAQM+BARAYRAHhpxj+JYFfZuAXavhPHfxmQcR2C37DCr/lF3FoEnHshD+4i2h9iGgeiWi/iWhgimkBi2iiN88PCN9n0FF9EogAAAAASUVORK5CYII=',
  'off.png':
    'iVBORw0KGgoAAAANSUhEUgAAACgAAAAoCAYAAACM/rhtAAABF0lEQVR42tXYwQ2DIBQGYO9uwzhO4Kk3Ll2gw7AHEzBDT03oAsRi8g4vBlQqwv8O/6XR8uWhCG94f74Dcq7crGJ0jIlxMT4mUDz9Zuga1Qo40oDr4EthHN073gXUVJnlYjz9VzXgOj02N+Dj+drNDtSemfoj3ETPVBGqABtojL+Acy3YCehcCpzuwu0gp7NAtZ3W2rgMMqSeyRTQtsBlkPYIqFviMkidA458nWuFSyA9X8y7V++oihzoeuESSLcFqp7Vy1RRcaAGBGoONL1xCaThQAcIdBzoAYGeAwMgMIgCwk8x/EsCv8zAL9Twnzr4zYKI7Rb8hhV+yy/i0CTi2Al/cBfR+hDRPBLRfhPRwBTTAhbRRG+eHzOPdIArSdEoAAAAAElFTkSuQmCC',
  'fan.gif':
    'R0lGODlhEAAQAPEAABAcLFrI+v///wAAACH/C05FVFNDQVBFMi4wAwEAAAAh+QQIFAAAACwAAAAAEAAQAAACkQQIECBAgAABAgQIMGFCgAABAgSIMGFCgAABAgSYMGFCgAABAgSIMGFCgAABAgQIMGFCgAARBgQIEGBEgQgTBgQIEKBEiQkTBgQIEKBEiQkTBgQIEGBEgQgTBgQIMGFCgAARBgSIMGFCgAABAgSYMGFCgAABAgSIMGFCgAABAgQIMGFCgAABAgQIECBAgAABAiwAIfkECBQAAAAsAAAAABAAEAAAApEECBAgQIAAAQIECBBgwoQJAQIECBBgwoQJAQIECBAgwoQBAQIECBAgwoQBAQIECBAgwoQAAQIECBAgRIEAAQJEGBCgRIkAAQJEmDChRIkAAQJEmDBhRIUJEwJEmDAhQIQJEwZEmDAgQIAJEwYEmBAgQIAJEwIECBAgQIAJAwIECBAgQIAIAQIECBAgQIAAAQIsACH5BAgUAAAALAAAAAAQABAAAAKRBAgQIECAAAECBAgQIECACAECBAgQIECACQMCBJgQIECACRMCRJgwIECACRMGRJgwIUCECRMGRJgwYUSFCRMCRJgwoUSJAAECRBgQoESJAAECBAgQIESBAAECBAgQIMKEAAECBAgQIMKEAQECBAgQIMKEAQECBAgQYMKECQECBAgQYMKECQECBAgQIECAAAECLAA7',
};

/**
 * The page text is Chinese, so both the meta tag and the content type below name UTF-8; the body
 * stays a string, unlike the decoded images.
 */
const FRAME = `<!doctype html>
<html lang="zh">
  <meta charset="utf-8" />
  <title>说明</title>
  <body style="margin: 0; font: 16px sans-serif; color: #fff; background: #101c2c">示例页面</body>
</html>`;

/**
 * The name must match exactly, without a path or query. An unknown name gives undefined, which
 * leaves the answer for it to the caller.
 */
export function picture(name: string): { type: string; body: string | Uint8Array } | undefined {
  const encoded = PICTURES[name];
  if (encoded) {
    // The extension gives the type, so on.png becomes image/png. A new picture needs an extension
    // that is also a valid image subtype, which jpg is not.
    return { type: `image/${name.split('.')[1]}`, body: Buffer.from(encoded, 'base64') };
  }
  return name === 'frame.html' ? { type: 'text/html; charset=UTF-8', body: FRAME } : undefined;
}
