/*
 * Checks the configuration store through its public methods: what it keeps in session storage for
 * each zone, what counts as an edit, and what drafts do to lists and blocks. The first group runs
 * once for each edition, the second checks how the standard edition reads and writes its text.
 * Many tests start from a list of alarms in ZONE and use `activate` to switch zones. A second
 * store made within a test plays the app after a reload: what it finds came from the browser's
 * storage.
 */
import { computed } from '@angular/core';
import { describe, expect, it } from 'vitest';
import { ZONE, emptyStore, filledStore } from './testing/filled-store';

const ZONE_2 = { ...ZONE, serial: '2' };

/**
 * Declares twelve items but fills four. The gaps show whether positions are kept, and 1 beside 12
 * shows whether a prefix is matched with its dot.
 */
const ALARMS: Record<string, string> = {
  'warn.size': '12',
  'warn.1.type': '1',
  'warn.2.type': '2',
  'warn.3.type': '0',
  'warn.12.type': '1',
};

describe.each(['standard', 'pro'] as const)('the %s configuration', (edition) => {
  function withAlarms() {
    const store = filledStore(edition, '');
    store.edit((draft) => {
      for (const [key, text] of Object.entries(ALARMS)) draft.set(key, text);
    });
    return store;
  }
  // Walks the declared length and not the stored keys, so an item without a type shows as
  // undefined in its place.
  const types = (store: ReturnType<typeof withAlarms>) =>
    Array.from({ length: store.count('warn.') }, (_, i) => store.get(`warn.${i + 1}.type`));

  it('outlives a reload of the app, zone by zone', () => {
    withAlarms();
    const store = emptyStore(edition);
    store.activate(ZONE_2);
    expect(store.isLoaded()).toBe(false);
    store.activate(ZONE);
    expect(store.get('warn.12.type')).toBe('1');
  });

  it('refuses to edit or hand out what was not read from the device on the screen', () => {
    const store = withAlarms();
    const text = store.text();
    expect([store.isOf(ZONE), store.isOf(ZONE_2)]).toEqual([true, false]);
    store.activate(ZONE_2);
    expect(() => store.edit((draft) => draft.set('version', 4))).toThrow('尚未读取');
    expect(() => store.text()).toThrow('尚未读取');
    store.activate(ZONE);
    expect(store.text()).toBe(text);
    store.forget();
    expect(() => store.text()).toThrow('尚未读取');
  });

  it('keeps the edits of each zone until the device has them, and nothing else', () => {
    const store = withAlarms();
    store.activate(ZONE_2);
    store.load('');
    store.edit((draft) => draft.set('warn.size', 2));
    store.activate(ZONE);
    expect(store.count('warn.')).toBe(12);
    store.edit((draft) => draft.set('warn.size', 11));
    store.activate(ZONE_2);
    expect(store.count('warn.')).toBe(2);
    const submitted = store.submit();
    // Still an edit, since the device has not confirmed it, but no longer unsubmitted: the text
    // under way equals the one held.
    expect([store.isEdited(), store.isUnsubmitted()]).toEqual([true, false]);
    store.close();
    submitted.end();
    const kept = [ZONE, ZONE_2].map((zone) => {
      store.activate(zone);
      // Gives the length only while the zone has something unsubmitted, and false otherwise, so
      // one list checks both.
      return store.isUnsubmitted() && store.count('warn.');
    });
    expect(kept).toEqual([11, 2]);

    const [text, nothing] = [store.text(), () => undefined];
    store.submit().noteTaken(text, nothing);
    // Submits ZONE and closes before its answer comes. `close` drops ZONE_2, which is confirmed by
    // now, and keeps ZONE, which is not.
    const late = (store.activate(ZONE), store.submit());
    store.close();
    // Nothing is held any more and the stored text is still the submitted one, so ZONE is dropped
    // and must be read again.
    late.noteTaken(text, nothing);
    for (const zone of [ZONE, ZONE_2]) {
      store.activate(zone);
      expect(store.isLoaded()).toBe(false);
    }
  });

  it('knows what the edits began from, also after a reload, a template and a lost answer', () => {
    const text = (version: string, min: string) => {
      const other = filledStore(edition, '');
      other.edit((draft) => {
        draft.set('version', version);
        draft.set('min_duration', min);
      });
      return other.text();
    };
    const [first, colleagues, mine, template] = ['1', '2', '3', '4'].map((min) => text('7', min));
    // Asks a fresh store which of three texts its submission may replace. The marks it compares
    // are those of the origin plus that of the stored text itself.
    const known = () => {
      const store = emptyStore(edition);
      store.activate(ZONE);
      return [first!, colleagues!, mine!].filter((one) => store.submit().isUpToDate(one));
    };
    const store = emptyStore(edition);
    store.activate(ZONE);
    store.load(first!);
    // Version 9 against 7 makes no difference, because `markOf` removes the version before
    // hashing.
    expect([store.isEdited(), store.submit().isUpToDate(text('9', '1'))]).toEqual([false, true]);
    store.edit((draft) => draft.set('min_duration', 3));
    expect([store.isEdited(), store.submit().version]).toEqual([true, '7']);
    // The edits began from `first`, and `mine` equals the edited text. Replacing the colleague's
    // text would lose a change, so it is not up to date.
    expect(known()).toEqual([first, mine]);
    store.submit().noteSent(mine!);
    // It may not have arrived.
    expect(store.isEdited()).toBe(true);
    // The stored text is now the template, so `mine` is recognised only through the mark that
    // `noteSent` left.
    store.replace(template!);
    expect(known()).toEqual([first, mine]);
    store.submit().noteTaken(mine!, () => undefined);
    store.replace(mine!);
    expect(store.isEdited()).toBe(false);
    expect(known()).toEqual([mine]);
  });

  it('is edited whole or not at all', () => {
    const store = withAlarms();
    const text = store.text();
    for (const wrong of [NaN, 'NaN', ' undefined ', 'NULL', -Infinity]) {
      expect(() =>
        store.edit((draft) => {
          // Valid by itself, but it reaches only the draft, which is thrown away when the next
          // call fails.
          draft.set('warn.1.type', '9');
          draft.set('warn.2.type', wrong);
        }),
      ).toThrow('warn.2.type');
    }
    expect(store.text()).toBe(text);
  });

  it('keeps the old configuration when the storage is full', () => {
    const store = withAlarms();
    const write = sessionStorage.setItem;
    sessionStorage.setItem = () => {
      throw new Error('QuotaExceededError');
    };
    expect(() => store.edit((draft) => draft.set('warn.1.type', '9'))).toThrow('存储空间不足');
    sessionStorage.setItem = write;
    expect(store.get('warn.1.type')).toBe('1');
    // `activate` compares the stored text with the one held and would parse a differing one, so
    // this checks the storage and not just the memory.
    store.activate(ZONE);
    expect(store.get('warn.1.type')).toBe('1');
  });

  it('shows each edit to what was computed from it, and a preview to nobody', () => {
    const store = withAlarms();
    const version = computed(() => store.get('version'));
    expect(version()).toBeUndefined();
    const preview = store.submit().text((draft) => draft.set('version', 4));
    expect(version()).toBeUndefined();
    store.edit((draft) => draft.set('version', 4));
    expect(version()).toBe('4');
    expect(store.text()).toBe(preview);
  });

  it('is no news to a page that opens the same device again', () => {
    const store = withAlarms();
    let readings = 0;
    // The second entry grows with each computation. It stays 1 because `activate` puts back the
    // very same object and the signal has nothing to report.
    const count = computed(() => [store.count('warn.'), ++readings]);
    count();
    store.activate(ZONE);
    expect(count()).toEqual([12, 1]);
  });

  it('tells item 1 from item 12', () => {
    const store = withAlarms();
    store.edit((draft) => draft.removeBlock('warn.1.'));
    expect(store.keys('warn.')).not.toContain('warn.1.type');
    expect(store.get('warn.12.type')).toBe('1');
    store.edit((draft) => draft.moveBlock('warn.12.', 'warn.1.'));
    expect(store.get('warn.1.type')).toBe('1');
    expect(store.get('warn.12.type')).toBeUndefined();
  });

  it('replaces the target of a copy whole', () => {
    const store = withAlarms();
    store.edit((draft) => {
      draft.set('warn.2.value', 255);
      draft.copyBlock('warn.3.', 'warn.2.');
    });
    expect(store.get('warn.2.type')).toBe('0');
    expect(store.get('warn.2.value')).toBeUndefined();
    expect(store.get('warn.3.type')).toBe('0');
  });

  it('drops the items beyond a shortened list', () => {
    const store = withAlarms();
    store.edit((draft) => draft.set('warn.size', 2));
    expect(types(store)).toEqual(['1', '2']);
    // Growing again must give an empty third item, not the old '0'.
    store.edit((draft) => draft.set('warn.size', 3));
    expect(types(store)).toEqual(['1', '2', undefined]);
  });

  it('arranges a list: reordered, doubled, deleted and new items', () => {
    const store = withAlarms();
    // Item 1 lands in positions 2 and 4, position 3 stays empty, and the length becomes 4. Items 2
    // and 12 are not named and go.
    store.edit((draft) => draft.arrange('warn.', [3, 1, undefined, 1]));
    expect(types(store)).toEqual(['0', '1', undefined, '1']);
  });

  it('arranges lamps, which count from zero, and thresholds, which share their block', () => {
    const store = filledStore(edition, '');
    store.edit((draft) => {
      draft.set('light.period.size', 2);
      draft.set('light.period.0.id', 25);
      draft.set('light.period.1.id', 26);
      draft.arrange('light.period.', [1, 0]);
      draft.set('weatherlight', 1);
      draft.set('weatherlight.time', 0);
      draft.set('weatherlight.size', 2);
      draft.set('weatherlight.2.lux', 800);
      // Item 2 becomes item 1, and the size 1. `time` is no number, so it is not taken for an
      // item.
      draft.arrange('weatherlight.', [2]);
    });
    expect(store.get('light.period.0.id')).toBe('26');
    expect(store.get('light.period.1.id')).toBe('25');
    expect(store.get('weatherlight.1.lux')).toBe('800');
    expect(store.get('weatherlight.size')).toBe('1');
    expect(store.get('weatherlight.time')).toBe('0');
    expect(store.get('weatherlight')).toBe('1');
  });

  it('removes an optional setting that is left blank', () => {
    const store = withAlarms();
    store.edit((draft) => {
      draft.setOptional('warn.1.type', ' ');
      draft.setOptional('warn.2.type', 0);
    });
    expect(store.get('warn.1.type')).toBeUndefined();
    expect(store.get('warn.2.type')).toBe('0');
  });

  it('remembers the state of pages for each zone apart', () => {
    const store = withAlarms();
    store.setPageState('lasttempnum', 2);
    store.activate(ZONE_2);
    expect(store.getPageState('lasttempnum')).toBeUndefined();
    store.activate(ZONE);
    expect(store.getPageState('lasttempnum')).toBe(2);
  });
});

describe('the standard configuration text', () => {
  it('goes back as it came, sorted, names with "#" and "=" included', () => {
    // The leading '#zone', the empty entry and the closing '#$' are left out when the text is
    // written again.
    const store = filledStore('standard', '#zone^version=3^irac.1.name=1#空调 a=b^size=8^^#$');
    expect(store.get('irac.1.name')).toBe('1#空调 a=b');
    expect(store.text()).toBe('irac.1.name=1#空调 a=b^size=8^version=3^');
  });

  it('refuses a text that is no configuration, and a value that would break it', () => {
    const store = filledStore('standard', 'version=3^');
    expect(() => store.replace('{"version":"3"}')).toThrow('配置格式错误');
    // Reading accepts '=' within a name, but an edit refuses it. A '^' ends an entry, so
    // 'a^size=0' would come back as two.
    for (const name of ['a^size=0', 'a=b', 'a#$', 'a\nb']) {
      expect(() => store.edit((draft) => draft.set('irac.1.name', name))).toThrow('irac.1.name');
    }
    expect(store.text()).toBe('version=3^');
  });
});
