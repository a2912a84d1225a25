/**
 * Browsers have few connections to one host and hold back what is more, while its time limit runs.
 */
const AT_ONCE = 5;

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
