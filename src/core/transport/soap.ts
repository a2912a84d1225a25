/*
 * Packs a message into a SOAP envelope and takes the result text out of the answer. Messages are
 * escaped on the way out, and the XML parser undoes the escaping on the way back, so callers
 * handle plain text only. A fault and an unreadable answer throw different classes, which the
 * caller turns into different error texts.
 */
import { UnreadableReply, parseXml } from './replies';

export class SoapFault extends Error {}

function escapeSoapValue(value: string): string {
  // The ampersand goes first; otherwise the "&lt;" made from "<" would become "&amp;lt;".
  return value
    .replace(/&/g, '&amp;')
    .replace(/</g, '&lt;')
    .replace(/>/g, '&gt;')
    .replace(/"/g, '&quot;')
    .replace(/'/g, '&apos;');
}

/** With a series the message goes to that site's device, without one to the cloud service itself. */
export function createNimboSoapEnvelope(
  message: string,
  series: string,
  namespace: string,
): string {
  const args = series.trim() === '' ? [message] : [series, message];
  const operation = args.length === 1 ? 'mob:request' : 'mob:requestRemote';
  const values = args.map((value, i) => `<arg${i}>${escapeSoapValue(value)}</arg${i}>`).join('');
  return (
    '<?xml version="1.0" encoding="UTF-8"?>' +
    '<soapenv:Envelope xmlns:soapenv="http://schemas.xmlsoap.org/soap/envelope/" ' +
    `xmlns:mob="${escapeSoapValue(namespace)}"><soapenv:Header/>` +
    `<soapenv:Body><${operation}>${values}</${operation}></soapenv:Body></soapenv:Envelope>`
  );
}

export function parseNimboSoapResponse(answer: string): string {
  const document = parseXml(answer);
  if (!document) throw new UnreadableReply();
  // Checked before the result, so an answer that holds both counts as a fault.
  if (document.getElementsByTagNameNS('*', 'Fault').length > 0) throw new SoapFault();
  const result = document.getElementsByTagNameNS('*', 'return')[0];
  if (!result) throw new UnreadableReply('WebService响应缺少return');
  return result.textContent ?? '';
}
