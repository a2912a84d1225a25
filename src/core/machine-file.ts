import { computed, inject } from '@angular/core';
import { Winner, merge } from './codec/merge';
import { Block, PropertyFile, readPropertyFile } from './codec/property-file';
import { Device } from './device';
import { DevicePage } from './device-page';
import { changeFailureText } from './failure';
import { TextSection, textsOf } from './i18n/language';
import { EntryForm } from './open-forms';
import { Reading } from './reading';
import { Save } from './save-onto';
import { MachineFileQueryService } from './services/machine-files';

const texts = {
  disputed: ['打开页面后，他人也修改了：\n%', 'Somebody else has changed this, too:\n%'],
} as const satisfies TextSection;

/** The message by which the machine takes a file. */
interface MachineFileWriter {
  send(machine: Device, text: string, path: string): Promise<void>;
}

interface MachineFileOptions {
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
  readonly refusal?: (
    file: PropertyFile,
    machine: Device,
  ) => string | undefined | Promise<string | undefined>;
  readonly failed: (why: string) => void;
}

/**
 * A key=value file of the machine on screen: read whole, edited here with nothing sent, written back
 * whole. Others work on it, too: what is written is the file as the machine has it by then, with the
 * user's changes in it. Nothing is written before it was read: that would wipe out what the machine has.
 * A toast says so where edits go that were never sent.
 */
export class MachineFile {
  private readonly page = inject(DevicePage);
  private readonly files = inject(MachineFileQueryService);

  readonly reading = new Reading();
  readonly isRead = computed(() => this.reading.state() === 'done');
  readonly isWriting = this.page.isSaving;
  /** What is changed while the machine takes the file would be lost. */
  readonly mayEdit = computed(() => this.isRead() && !this.isWriting());
  /** `before` is as the machine had it when it was last read or written. */
  private readonly held = new EntryForm<PropertyFile>(() => readPropertyFile(''), {
    stored: (file) => this.textOf(file),
  });
  readonly content = this.held.fields.asReadonly();

  constructor(private readonly options: MachineFileOptions) {}

  read(): Promise<boolean> {
    return this.reading.read(
      () => this.page.readToEdit((machine) => this.fetch(machine)),
      (file) => {
        // A save whose answer was lost has arrived: nothing goes then.
        if (this.textOf(file) === this.textOf(this.content())) this.held.settle();
        this.held.open(file);
      },
    );
  }

  edit(change: (content: PropertyFile) => PropertyFile): void {
    this.held.fields.update(change);
  }

  /** The machine does not know of all that was edited, and is not being told. */
  isEdited(): boolean {
    return this.held.isTyped();
  }

  /**
   * 'mine' when the machine has taken what was edited. 'theirs' when the user has preferred what somebody
   * else made of the same: the content shows it. Undefined when nothing was saved, or the page was left.
   */
  async write({ change, refusal, failed }: Saving): Promise<Winner | undefined> {
    const { path, writer, list, settings = '' } = this.options;
    const state = this.reading.state();
    if (state !== 'done') {
      failed(state === 'under way' ? '' : state.failure);
      return undefined;
    }
    const [before, held] = [this.held.before(), this.content()];
    const mine = change?.(held) ?? held;
    const save: Save<PropertyFile> = {
      path,
      read: (machine) => this.fetch(machine),
      merge: (theirs, winner) => {
        const { file, disputed } = merge({ before, mine, theirs }, list, winner);
        const names = disputed.map((name) => name || settings).join('\n');
        const event = textsOf(texts).disputed.replace('%', () => names);
        return { file: this.complete(file), disputed: disputed.length > 0 ? event : undefined };
      },
      text: (file) => this.textOf(file),
      write: async (machine, file) => {
        const why = await refusal?.(file, machine);
        if (why !== undefined) throw new Error(why);
        await writer.send(machine, file.toText(), path);
      },
    };
    const saved = await this.held.whileSaving(() =>
      this.page.saveOnto(save, (_, failure) => failed(changeFailureText(failure))),
    );
    if (saved) this.held.fill(saved.file);
    return saved?.winner;
  }

  /** As the machine has it now. */
  async fetch(machine: Device): Promise<PropertyFile> {
    const { path, reader = machine.usercode } = this.options;
    return readPropertyFile(await this.files.read(machine, path, reader));
  }

  private complete(file: PropertyFile): PropertyFile {
    return this.options.complete?.(file) ?? file;
  }

  private textOf(file: PropertyFile): string {
    return this.complete(file).toText();
  }
}
