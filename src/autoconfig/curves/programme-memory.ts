import { ConfigStore, storeInSession } from '../store/config-store';

type MemoryKey = 'planInsulation' | 'planCool' | 'planWindow' | 'plan' | 'planObj' | 'windPlan';

/** The plans of a curve programme, and what its pages hand over to each other. No controller has them. */
interface ProgrammeMemory {
  get(key: MemoryKey): unknown;
  /** `undefined` removes it. */
  set(key: MemoryKey, value: unknown): void;
}

/** For whatever device, until the browser's session ends */
export const SESSION_MEMORY: ProgrammeMemory = {
  get(key) {
    try {
      return JSON.parse(sessionStorage.getItem(key) ?? 'null') ?? undefined;
    } catch {
      return undefined;
    }
  },
  set(key, value) {
    if (value === undefined) sessionStorage.removeItem(key);
    else storeInSession(key, JSON.stringify(value));
  },
};

export function memoryOf(store: ConfigStore): ProgrammeMemory {
  if (store.edition === 'standard') return SESSION_MEMORY;
  return {
    get: (key) => store.getPageState(key),
    set: (key, value) => store.setPageState(key, value),
  };
}
