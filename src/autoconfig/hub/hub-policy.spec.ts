/*
 * Checks the two edition policies with real stores, and the version and frame helpers on their
 * own. `sent` follows the order of a submission without a device: open the text, look for a fault,
 * then complete and seal. It returns either the fault or the finished file as one string, so a
 * single table can hold both outcomes. Refusals that come as exceptions have tables of their own.
 */
import { describe, expect, it } from 'vitest';
import { ConfigStore } from '../store/config-store';
import { filledStore } from '../store/testing/filled-store';
import { HUB_POLICIES } from './hub-policy';
import { decode, encode } from './json-transport-frame';
import { nextVersion } from './next-version';

/** What the hub would send, or why it would not. */
function sent(edition: ConfigStore['edition'], text: string): string {
  const policy = HUB_POLICIES[edition];
  const store = filledStore(edition, policy.open(text) || policy.newConfig);
  // A fault ends the run here, so `complete` and `seal` see only configurations that passed.
  const fault = policy.findFault(store);
  return fault ? `${fault.title}/${fault.text}` : policy.seal(store.submit().text(policy.complete));
}

// The standard edition goes by the end mark alone. The pro edition also accepts a reply without it
// if the decoded text parses as JSON, so a lone "#" after the document fails both tests.
it.each([
  ['standard', 'version=1^#$^', true],
  ['standard', 'version=1^', false],
  ['pro', '{"version":"1"}', true],
  ['pro', '{^"version":"1"^}^', true],
  ['pro', '{"version":"1"', false],
  ['pro', '{"version":"1"}#', false],
  ['pro', '#$', true],
] as const)('%s: whether "%s" has its end is %s', (edition, reply, hasEnd) => {
  expect(HUB_POLICIES[edition].hasEnd(reply)).toBe(hasEnd);
});

describe('a standard configuration', () => {
  // Has no `rule.size`, so neither search for faults stops at this period.
  const period = 'rule.1.groupsize=1^rule.1.group.1.start=08:00:00^';
  // Changes come after the defaults and repeat their keys: the case with `value=abc` expects the
  // later entry to win over 255.
  const rule = (changes: string) =>
    `${period}rule.1.group.1.rule.size=1^` +
    ['value=255', 'cancelvalue=10', 'standardwet=0', 'wetcancelvalue=0']
      .map((entry) => `rule.1.group.1.rule.1.${entry}^`)
      .join('') +
    changes;

  it.each([
    ['a new one', '', 'size=8^version=2^#$'],
    ['one that has a version', 'version=3^', 'size=8^version=4^#$'],
    ['one whose last value touches the end mark', 'size=8^version=3#$^', 'size=8^version=4^#$'],
    [
      'a period without rules',
      `${period}rule.1.group.1.rule.size=0^`,
      '提示/温湿度设定中的[08:00:00]时间点没有设定规则',
    ],
    [
      'a failed number in a setting that is not used',
      `${period}rule.1.group.1.stop_frequency=undefined^`,
      'rule.1.group.1.stop_frequency=0^',
    ],
    ['a rule without outputs', rule(''), 'version=2^#$'],
    [
      'a rule with failed numbers',
      rule('rule.1.group.1.rule.1.value=abc^rule.1.group.1.rule.1.dev=undefined^'),
      '检查错误no.rule.1.group.1.rule.1/08:00:00之abc温度配置错误\n08:00:00之NaN控制配置错误:undefined\n\n以上',
    ],
  ])('%s', (_, text, expected) => {
    // Only a fragment is compared. For the failed numbers, "abc" gives the first line, and abc
    // divided by 10 gives the NaN in the second.
    expect(sent('standard', text)).toContain(expected);
  });

  it('is refused with a version that cannot be raised', () => {
    expect(() => sent('standard', 'version=neu^')).toThrow('配置版本必须是非负整数');
  });
});

describe('a pro configuration', () => {
  const rule = { dev: '1', value: '255', cancelvalue: '1', standardwet: '0', wetcancelvalue: '0' };
  const period = (start: string, rules: object[] = [rule]) => ({ start, rules });
  // Passing undefined brings back the default "3", which is why the case without a version cuts
  // the entry out of the finished text.
  const config = (group: object[], version: string | undefined = '3', rest = {}) =>
    JSON.stringify({ version, rules: [{ group }], ...rest });

  // The new configuration has only empty blocks and stops at the count of periods. In the blank
  // number case the first rule is sound, so the message has to name rule 2.
  it.each([
    ['a new one', '', '请至少设置一个温湿度时间点'],
    ['a whole one', config([period('08:00:00')]), '"version": "4"'],
    ['a version written as a fraction', config([period('08:00:00')], '7.0'), '"version": "8"'],
    ['an hour of one digit', config([period('8:00:00')]), '第 1 个温湿度时间点格式必须为 HH:mm:ss'],
    [
      'two periods that start together',
      config([period('08:00:00'), period('08:00:00')]),
      '温湿度时间点必须按时间递增且不能重复',
    ],
    ['a period without rules', config([period('08:00:00', [])]), '[08:00:00]没有有效规则'],
    [
      'a rule without outputs',
      config([period('08:00:00', [{ ...rule, dev: ' ' }])]),
      '08:00:00 的第 1 条规则缺少控制设备',
    ],
    [
      'a rule with a blank number',
      config([period('08:00:00', [rule, { ...rule, value: ' ' }])]),
      '配置数值错误/08:00:00 的第 2 条规则字段 value 不是有效数值',
    ],
  ])('%s', (_, text, expected) => {
    expect(sent('pro', text)).toContain(expected);
  });

  // These schedules have no fault; the refusal is thrown later, by `complete` for the version or
  // by `seal` for the placeholder. 9007199254740991 is the highest integer that JavaScript counts
  // exactly, so it cannot be raised.
  it.each([
    [
      'without a version',
      config([period('08:00:00')], undefined).replace('"version":"3",', ''),
      '配置版本',
    ],
    ['with the highest version', config([period('08:00:00')], '9007199254740991'), '配置版本'],
    [
      'with a value still to be filled in',
      config([period('08:00:00')], '3', { irac: [{ name: 'a' }, { name: '空调待填写' }] }),
      '待填写占位值：$.irac[1].name',
    ],
  ])('is refused %s', (_, text, expected) => {
    expect(() => sent('pro', text)).toThrow(expected);
  });

  // Blank ones are empty after trimming; the others hold a slash, a backslash, two dots or a
  // control character.
  it.each(['', ' ', '1/2', '..', 'a\\b', '1\n2'])('has no file for the zone %j', (serial) => {
    expect(() => HUB_POLICIES.pro.fileOf(serial)).toThrow('设备序列号不合法');
  });
});

// The result is one above the higher number; a damaged or missing version on the device counts as
// 0.
it.each([
  ['3', '3', 4],
  ['3', '8', 9],
  ['8', '3', 9],
  ['3', 'damaged', 4],
  ['3', undefined, 4],
])('version %s on a device with version %s goes out as %d', (mine, there, sentAs) => {
  expect(nextVersion(mine, there)).toBe(sentAs);
});

describe('the frame of a JSON file', () => {
  // The first reply loses its byte order mark and end mark, while the "^" after the escaped quote
  // stays, being still inside the string. In the other two, text follows "#$", so it is content
  // and not the end.
  it.each([
    ['\uFEFF{^"a": "1^2\\"^"^}^#$^ ', '{\n"a": "1^2\\"^"\n}\n'],
    ['{"a": "#$"}', '{"a": "#$"}'],
    ['{}#$x^', '{}#$x\n'],
  ])('%j opens as %j', (reply, text) => {
    expect(decode(reply)).toBe(text);
  });

  it('is closed once', () => {
    expect(encode(encode('{}'))).toBe('{}#$');
  });
});
