/*
 * Pairs jmp texts with the address expected, or undefined where the first path segment is no
 * listed route. The list holds '' as well, yet an empty jmp still leads nowhere.
 */
import { expect, it } from 'vitest';
import { jumpTarget } from './jump-target';

it.each([
  ['line-chart|width=300^height=200', '/line-chart?width=300&height=200'],
  ['line-chart|a=1|2', '/line-chart?a=1|2'],
  ['fertilizer/ferti-chart|series=2', '/fertilizer/ferti-chart?series=2'],
  ['/line-chart', '/line-chart'],
  ['', undefined],
  ['nowhere', undefined],
  ['//evil.example/line-chart', undefined],
  ['https://evil.example', undefined],
  ['javascript:alert(1)', undefined],
])('%s leads to %s', (jmp, target) => {
  expect(jumpTarget(jmp, ['', 'login', 'line-chart', 'fertilizer'])).toBe(target);
});
