/*
 * Checks which addresses `safeAddress` returns unchanged and which it turns into undefined, and
 * that a query built by `withQuery` reads back whole.
 */
import { expect, it } from 'vitest';
import { safeAddress, withQuery } from './safe-address';

it.each([
  'http://cloud.example/a?b=c#d',
  'HTTPS://cloud.example',
  '//cloud.example/a',
  'help.html',
  '/pics/1.png',
  '#/house-chart?series=1',
  '',
])('opens %j', (address) => {
  expect(safeAddress(address)).toBe(address);
});

it.each([
  'javascript:alert(1)',
  ' java\nscript:alert(1)',
  'data:text/html,<script>alert(1)</script>',
  'blob:http://cloud.example/1',
  'file:///etc/passwd',
  'http://',
])('refuses %j', (address) => {
  expect(safeAddress(address)).toBeUndefined();
});

it('carries names with separators whole', () => {
  const address = withQuery('#/house-detail', { name: '一号 & 二号#1+1=2', serial: '1' });
  const query = new URLSearchParams(address.split('?')[1]);
  expect(query.get('name')).toBe('一号 & 二号#1+1=2');
  expect(query.get('serial')).toBe('1');
});
