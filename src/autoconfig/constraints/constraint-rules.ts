/*
 * Turns one kind of constraint into the rules that an editor works with: rows, checks, changes and
 * messages. The kind knows how an entry is laid out under its block of keys, and the policy of the
 * store's edition decides how strictly it is checked. Reading goes to the store, while adding,
 * modifying and deleting write to the draft that the caller hands in.
 */
import { inject } from '@angular/core';
import { RuleSet } from '../rule-editor';
import { itemNumbers, placeItem } from '../list-items';
import { Block, ConfigDraft, ConfigStore } from '../store/config-store';
import { ConstraintEdit, ConstraintKind } from './constraint-kind';
import { POLICIES } from './policies';

/** One of the two lists of constraints for its editor. */
export function constraintRules<Edit extends ConstraintEdit>(
  kind: ConstraintKind<Edit>,
): RuleSet<Edit> {
  const store = inject(ConfigStore);
  const policy = POLICIES[store.edition];
  const { list, texts } = kind;
  const blockOf = (entry: number): Block => `${list}${entry}.`;

  const rows = () =>
    itemNumbers(store, list).flatMap((entry) => {
      const columns = kind.columns(store, blockOf(entry));
      return columns ? [{ entry, columns }] : [];
    });

  // Where entries move up with the keys of their condition alone, leftovers have to go: from the
  // removed number on, a block keeps just the keys that its condition uses. If a rainfall entry
  // comes to stand where a wind speed entry was, min_value is dropped. A block without a known
  // condition yields no key list and stays untouched.
  function remove(draft: ConfigDraft, removed: number): void {
    draft.removeItem(list, removed);
    if (policy.movesWholeEntries) return;
    for (let entry = removed; entry <= draft.count(list); entry++) {
      const block = blockOf(entry);
      const used = kind.keysOf(draft, block)?.map((key) => block + key);
      for (const key of draft.keys(block)) if (used && !used.includes(key)) draft.remove(key);
    }
  }

  return {
    empty: kind.empty,
    /** With the outputs of the last constraint. */
    first() {
      const last = rows().at(-1);
      if (!last) return kind.empty;
      return { ...kind.empty, code: kind.read(store, blockOf(last.entry), kind.empty).code };
    },
    rows,
    read: (entry, before) => kind.read(store, blockOf(entry), before),

    fault(edit, entry) {
      // Without an entry number the edit is an addition, and the kind gets no stored values to
      // compare with.
      const stored = entry && kind.read(store, blockOf(entry), kind.empty);
      const fault = kind.fault(edit, policy, stored || undefined);
      if (fault !== undefined) return fault;
      // The limit holds for additions alone, so entries of a full list can still be modified.
      if (!entry && store.count(list) >= policy.mostEntries) return texts.tooMany;
      if (policy.checksCodes && !kind.codes(edit).every(isWellFormed)) return texts.wrongCode;
      const interlock = kind.interlock?.(edit);
      return interlock === undefined ? undefined : ['错误', interlock];
    },

    add: (draft, edit) => kind.write(draft, placeItem(draft, list), edit),
    modify: (draft, edit, entry) => kind.write(draft, blockOf(entry), edit),
    delete: remove,

    texts: {
      add: { done: '添加成功' },
      modify: { noneSelected: ['错误', texts.noneToModify], done: '修改成功' },
      delete: {
        noneSelected: ['错误', '请选择你要删除的约束'],
        question: ['请确定', '您确定要删除该约束:'],
        gone: ['错误', texts.notFound],
        done: policy.deleted,
      },
    },
    keepsMark: ['add', 'modify'],
  };
}

function isWellFormed(code: string): boolean {
  return /^[0-9A-Z]{32}$/.test(code);
}
