/*
 * Adapts the stored tasks to the rule editor. Listing and reading take keys from the store, while
 * adding, changing and deleting work on a draft that the caller hands in. The edition's policy
 * decides the checks, the time of a new task and whether unused keys stay. Entries count from 1,
 * as in the stored keys.
 */
import { RuleSet } from '../rule-editor';
import { ConfigStore } from '../store/config-store';
import { POLICIES } from './policies';
import { EMPTY_TASK, TASKS, Task, readTask, taskCodes, writeTask } from './task';

const STATES: Readonly<Record<string, string>> = { '2': '执行中', '3': '已完成' };

/** The tasks as their editor needs them. `states` is what the controller says of them, by their codes. */
export function taskRules(
  store: ConfigStore,
  states: () => ReadonlyMap<string, string>,
): RuleSet<Task> {
  const policy = POLICIES[store.edition];

  return {
    /** A new task. */
    get empty() {
      const time = policy.newTime();
      return { ...EMPTY_TASK, start_time: time, end_time: time };
    },

    rows: () =>
      taskCodes(store).flatMap((code, i) => {
        // A task without a code gets no row, but the numbering goes on: with the codes 37, none,
        // 38 the second row is still entry 3.
        if (code === undefined) return [];
        const get = (key: string) => store.get(`${TASKS}${i + 1}.${key}`);
        const validity = (get('valid') ?? '0') === '0' ? '有效' : '无效';
        const state = states().get(`${code}.status`);
        // Blank while nothing is reported for the task; a state other than 2 or 3 counts as
        // waiting.
        const stateText = state === undefined ? '' : (STATES[state] ?? '等待中');
        return [{ entry: i + 1, columns: [code, get('name') ?? '', validity, stateText] }];
      }),

    read: (entry) => readTask(store, entry, policy.missingTime),

    fault(task, entry) {
      // A stored task may take the code of another one.
      const usedCodes = entry === undefined ? taskCodes(store) : [];
      // The first fault ends the search, so the order of the checks decides which message is
      // shown.
      for (const check of policy.checks) {
        const fault = check(task, usedCodes);
        if (fault) return fault;
      }
      return undefined;
    },

    add(draft, task) {
      const number = draft.count(TASKS) + 1;
      draft.set(`${TASKS}size`, number);
      writeTask(draft, number, task, policy.keepsUnused);
    },

    modify: (draft, task, entry) => writeTask(draft, entry, task, policy.keepsUnused),
    delete: (draft, entry) => draft.removeItem(TASKS, entry),

    texts: {
      add: { done: '添加成功！' },
      modify: { done: '修改成功！', noneSelected: ['请选择要编辑的任务', ''] },
      delete: {
        question: ['请确定', '您确定要删除该任务吗？'],
        done: ['删除成功！', ''],
        failed: '删除失败',
        noneSelected: ['提示', '请选择要删除的任务'],
      },
    },
  };
}
