/** Fewer than one site may be asked at a time: what is opened beside a long report finds room. */
const AT_ONCE = 3;

/** Works through a list, a few items at a time. The work must not fail. */
export async function inParallel<T>(
  items: readonly T[],
  work: (item: T, index: number) => Promise<void>,
): Promise<void> {
  const queue = items.entries();
  const worker = async () => {
    for (const [index, item] of queue) await work(item, index);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, worker));
}
