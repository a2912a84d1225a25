/*
 * Pins down the two output orders of `PropertyStore`, its prefix operations and its copy in
 * session storage.
 */
import { expect, test } from 'vitest';
import { PropertyStore } from './property-store';

/**
 * `setData` replaces whatever the constructor loaded from the shared key "test".
 */
function storeOf(text: string): PropertyStore {
  const store = new PropertyStore('test');
  store.setData(text);
  return store;
}

test('entries keep their order, whole numbers first; an uploaded file is sorted', () => {
  const store = storeOf('b=1^10=2^a=3^2=4^#$');
  expect(store.toConfigString()).toBe('2=4^10=2^b=1^a=3^');
  // Compared as characters, "10" comes before "2"; the trailing "#$" leaves no entry.
  expect(store.toString()).toBe('10=2^2=4^a=3^b=1^');
});

test('a block is copied and removed with its closing dot', () => {
  const store = storeOf('job.3.id=x^job.30.id=y');
  store.move2('job.3.', 'job.2.');
  store.removeByPreKey('job.3.');
  expect(store.toString()).toBe('job.2.id=x^job.30.id=y^');
});

test('an edit outlives the page only once it is stored', () => {
  const store = storeOf('a=1');
  store.tempStore();
  store.set('a', '2');
  // A new store loads the stored copy, which still has the value from before the edit.
  expect(new PropertyStore('test').get('a')).toBe('1');
  store.tempreload();
  expect(store.get('a')).toBe('1');
});
