/*
 * Runs `saveOnto` against a device that exists only as a string in memory. The helper builds that
 * device and a `save` whose callbacks read, merge and write the string, while `asked` collects the
 * conflicts put to the user. What was sent last is remembered by module state in `save-onto.ts`,
 * per device and path, so the tests that save 'words' to `ZONE` share it with each other. A test
 * that depends on it therefore has to send its text first.
 */
import { expect, it } from 'vitest';
import { Save, saveOnto } from './save-onto';
import { ZONE } from './testing/service';

/** The words that a device keeps. Whoever adds one disputes with whoever has added another. */
function words(
  stored: string,
  { before = 'a', mine = 'a b', refuses = false, loses = false } = {},
) {
  const device = { stored };
  const asked: string[] = [];
  const save = (more: Partial<Save<string>> = {}) =>
    saveOnto<string>(
      ZONE,
      {
        path: 'words',
        read: async () => device.stored,
        // A dispute needs a present text that is neither the starting one nor the user's own: with
        // the defaults, 'a c' is disputed, while 'a' and 'a b' are not.
        merge: (present, winner) => ({
          file: winner === 'mine' ? mine : present,
          disputed: present === before || present === mine ? '' : present,
        }),
        text: (file) => file,
        write: async (_, file) => {
          if (refuses) throw new Error('full');
          device.stored = file;
          // Thrown after storing, so the change is on the device although the caller sees a
          // failure. The refusal above comes before storing and leaves the old text.
          if (loses) throw 'timeout';
        },
        ...more,
      },
      {
        askWhoseStays: async (event) => {
          asked.push(event);
          return 'theirs';
        },
      },
    );
  return { device, asked, save };
}

it('writes onto what is there, and asks where somebody else has changed the same', async () => {
  const free = words('a');
  expect(await free.save()).toEqual({ file: 'a b', winner: 'mine' });
  // The answer 'theirs' makes the merged text equal to the present one, so nothing is written and
  // 'a c' stays.
  const disputed = words('a c');
  expect(await disputed.save()).toEqual({ file: 'a c', winner: 'theirs' });
  expect([free.asked, disputed.asked]).toEqual([[], ['a c']]);
  expect([free.device.stored, disputed.device.stored]).toEqual(['a b', 'a c']);
});

it('fails when the device refuses, and not when only its answer is lost', async () => {
  await expect(words('a', { refuses: true }).save()).rejects.toThrow('full');
  expect(await words('a', { loses: true }).save()).toMatchObject({ winner: 'mine' });
  // A failed read comes out as an `Error`, not as the bare string that stands for a lost answer to
  // a write.
  const unread = words('a').save({ read: () => Promise.reject('timeout') });
  await expect(unread).rejects.toEqual(new Error('timeout'));
});

it('never takes for a stranger’s what it has sent itself', async () => {
  await words('a', { mine: 'a d' }).save();
  // The device now holds 'a d', which differs from both 'a' and 'a e' and so counts as disputed.
  // Only the memory of having sent 'a d' spares the user the question.
  const later = words('a d', { mine: 'a e' });
  expect(await later.save()).toMatchObject({ winner: 'mine' });
  expect(later.asked).toEqual([]);
});

it('saves one file in turn: what is still on its way never undoes what was saved later', async () => {
  const { device, save } = words('a');
  let release!: () => void;
  const late = new Promise<void>((resolve) => (release = resolve));
  const add = (word: string, arrival?: Promise<void>) =>
    save({
      path: 'in turn',
      merge: (present) => ({ file: `${present} ${word}` }),
      write: async (_, file) => {
        await arrival;
        device.stored = file;
      },
    });
  // Both saves start before the first write may finish. The second must wait and read 'a first';
  // if it read at once it would see 'a', and one of the two words would be lost.
  const saves = [add('first', late), add('second')];
  release();
  await Promise.all(saves);
  expect(device.stored).toBe('a first second');
});
