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
  /** The list in the file whose items are merged one by one with the changes of others. */
  readonly list: Block;
  /** What the page calls the settings that stand beside the list. */
  readonly settings?: string;
  /** Restores what must hold for the whole file, such as unique ids. */
  readonly complete?: (file: PropertyFile) => PropertyFile;
  /** The user named to the machine when the file is read. By default the page's user. */
  readonly reader?: string;
}

export interface Saving {
  /** A further change, made in addition to the edits so far. */
  readonly change?: (content: PropertyFile) => PropertyFile;
  /** Returns the reason why the file must not be written, after the changes of others were merged into it. */
  readonly refusal?: (
    file: PropertyFile,
    machine: Device,
  ) => string | undefined | Promise<string | undefined>;
  readonly failed: (why: string) => void;
}

/**
 * A key=value file of the machine on screen. It is read whole, edited here, and written back whole. Since others edit
 * it too, `write` reads the file again and merges the user's changes into it. A file that was not read is never
 * written: that would wipe out what the machine has. A toast tells the user when unsaved edits are dropped.
 */
export class MachineFile {
  private readonly page = inject(DevicePage);
  private readonly files = inject(MachineFileQueryService);

  readonly reading = new Reading();
  readonly isRead = computed(() => this.reading.state() === 'done');
  readonly isWriting = this.page.isSaving;
  /** False while the machine takes the file, since edits made meanwhile would be lost. */
  readonly mayEdit = computed(() => this.isRead() && !this.isWriting());
  /** The file as it is edited. `held.before` is the file as the machine had it at the last read or write. */
  private readonly held = new EntryForm<PropertyFile>(() => readPropertyFile(''), {
    stored: (file) => this.textOf(file),
  });
  readonly content = this.held.fields.asReadonly();

  constructor(private readonly options: MachineFileOptions) {}

  read(): Promise<boolean> {
    return this.reading.read(
      () => this.page.readToEdit((machine) => this.fetch(machine)),
      (file) => {
        // The edits did arrive, though the answer to the save was lost. So nothing is dropped.
        if (this.textOf(file) === this.textOf(this.content())) this.held.markSaved();
        this.held.open(file);
      },
    );
  }

  edit(change: (content: PropertyFile) => PropertyFile): void {
    this.held.fields.update(change);
  }

  /** True when there are edits that were neither sent nor are being sent. */
  isEdited(): boolean {
    return this.held.isTyped();
  }

  /**
   * Writes the file. Resolves to 'mine' when the machine has taken the edits, and to 'theirs' when the user preferred
   * somebody else's version, which the content then shows. Resolves to undefined when nothing was saved or the page
   * was left.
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
    if (saved) this.held.openSilently(saved.file);
    return saved?.winner;
  }

  /** Reads the file from the machine without changing the content shown. */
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
