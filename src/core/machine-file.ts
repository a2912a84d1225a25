import { computed, inject } from '@angular/core';
import { merge } from './codec/merge';
import { Block, PropertyFile, readPropertyFile } from './codec/property-file';
import { Device, forChange } from './device';
import { DevicePage } from './device-page';
import { TextSection, textsOf } from './i18n/language';
import { Reading } from './reading';
import { MachineFileQueryService } from './services/machine-files';
import { sureChange } from './sure-change';
import { changeFailureText, failureText } from './ui/alert-toast-presenter';

const texts = {
  disputed: ['打开页面后，他人也修改了：\n%', 'Somebody else has changed this, too:\n%'],
} as const satisfies TextSection;

/** The message by which the machine takes a file. */
export interface MachineFileWriter {
  send(machine: Device, text: string, path: string): Promise<void>;
}

export interface MachineFileOptions {
  readonly path: string;
  readonly writer: MachineFileWriter;
  /** The list whose items are edited one by one, by several people at once. */
  readonly list: Block;
  /** What the page calls the settings that stand beside the list. */
  readonly settings?: string;
  /** What must hold for the file as a whole, such as ids that belong to one item each. */
  readonly complete?: (file: PropertyFile) => PropertyFile;
  /** Who the machine is told to be reading; the page's user where it is not said. */
  readonly reader?: string;
}

export interface Saving {
  /** What is changed besides the edits made so far. */
  readonly change?: (content: PropertyFile) => PropertyFile;
  /** Why the file must not become so, now that the changes of others are in it. */
  readonly refusal?: (file: PropertyFile) => string | undefined;
  readonly failed: (why: string) => void;
}

/**
 * A key=value file of the machine on screen: read whole, edited here with nothing sent, written back
 * whole. Others work on it, too: what is written is the file as the machine has it by then, with the
 * user's changes in it. Nothing is written before it was read: that would wipe out what the machine has.
 */
export class MachineFile {
  private readonly page = inject(DevicePage);
  private readonly files = inject(MachineFileQueryService);

  readonly reading = new Reading();
  readonly isRead = computed(() => this.reading.state() === 'done');
  readonly isWriting = this.page.perDevice(() => false);
  /** What is changed while the machine takes the file would be lost. */
  readonly mayEdit = computed(() => this.isRead() && !this.isWriting());
  /** As the machine had it when it was last read or written. */
  private readonly before = this.page.perDevice(() => readPropertyFile(''));
  private readonly held = this.page.perDevice(() => readPropertyFile(''));
  readonly content = this.held.asReadonly();

  constructor(private readonly options: MachineFileOptions) {}

  read(): Promise<boolean> {
    this.isWriting.set(false);
    const machine = this.page.device();
    return this.reading.read(
      () => this.fetch(machine),
      (file) => this.take(file),
    );
  }

  edit(change: (content: PropertyFile) => PropertyFile): void {
    this.held.update(change);
  }

  /**
   * 'mine' when the machine has taken what was edited. 'theirs' when the user has preferred what somebody
   * else made of the same: the content shows it. Undefined when nothing was saved, or the page was left.
   */
  async write(saving: Saving): Promise<'mine' | 'theirs' | undefined> {
    if (this.isWriting()) return undefined;
    const state = this.reading.state();
    if (state !== 'done') {
      saving.failed(state === 'under way' ? '' : state.failure);
      return undefined;
    }
    this.isWriting.set(true);
    const isCurrent = this.page.moment();
    try {
      const saved = await this.save(saving, isCurrent);
      if (!saved || !isCurrent()) return undefined;
      this.take(saved.file);
      return saved.winner;
    } catch (failure) {
      // Also to a user who has left the page meanwhile, and takes it for saved.
      saving.failed(failureText(failure));
      return undefined;
    } finally {
      if (isCurrent()) this.isWriting.set(false);
    }
  }

  private async save({ change = (content) => content, refusal }: Saving, isCurrent: () => boolean) {
    const { list, settings = '', complete = (file) => file } = this.options;
    const machine = this.page.device();
    const [before, mine] = [this.before(), change(this.held())];
    const versions = { before, mine, theirs: await this.fetch(machine) };
    const { disputed } = merge(versions, list);
    let winner: 'mine' | 'theirs' | undefined = 'mine';
    if (disputed.length > 0) {
      const names = disputed.map((name) => name || settings).join('\n');
      const event = textsOf(texts).disputed.replace('%', () => names);
      if (!isCurrent()) throw new Error(event);
      winner = await this.page.askWhoseStays(event);
      if (!winner) return undefined;
    }
    const file = complete(merge(versions, list, winner).file);
    const why = refusal?.(file);
    if (why !== undefined) throw new Error(why);
    const isNew = file.toText() !== complete(versions.theirs).toText();
    if (winner === 'mine' || isNew) await this.send(machine, file);
    return { file, winner };
  }

  private async send(machine: Device, file: PropertyFile): Promise<void> {
    const { path, writer } = this.options;
    const text = file.toText();
    try {
      await sureChange(
        () => writer.send(machine, text, path),
        async () => (await this.fetch(machine)).toText() === text,
      );
    } catch (failure) {
      throw new Error(changeFailureText(failure));
    }
  }

  private async fetch(machine: Device): Promise<PropertyFile> {
    const { path, reader = machine.usercode } = this.options;
    return readPropertyFile(await this.files.read(forChange(machine), path, reader));
  }

  private take(file: PropertyFile): void {
    this.before.set(file);
    this.held.set(file);
  }
}
