import { computed, inject } from '@angular/core';
import { PropertyFile, readPropertyFile } from './codec/property-file';
import { Device } from './device';
import { DevicePage } from './device-page';
import { Reading } from './reading';
import { MachineFileQueryService } from './services/machine-files';

/** The message by which the machine takes a file. */
export interface MachineFileWriter {
  send(machine: Device, text: string, path: string): Promise<void>;
}

/**
 * A key=value file of the machine on screen: read whole, edited here with nothing sent, written back
 * whole. Nothing is written before it was read: that would wipe out what the machine has.
 */
export class MachineFile {
  private readonly page = inject(DevicePage);
  private readonly files = inject(MachineFileQueryService);

  readonly reading = new Reading();
  readonly isRead = computed(() => this.reading.state() === 'done');
  readonly isWriting = this.page.perDevice(() => false);
  /** What is changed while the machine takes the file would be lost. */
  readonly mayEdit = computed(() => this.isRead() && !this.isWriting());
  private readonly held = this.page.perDevice(() => readPropertyFile(''));
  readonly content = this.held.asReadonly();

  constructor(
    private readonly path: string,
    private readonly writer: MachineFileWriter,
    /** Who the machine is told to be reading; the page's user where it is not said. */
    private readonly reader?: string,
  ) {}

  read(): Promise<boolean> {
    this.isWriting.set(false);
    const machine = this.page.device();
    return this.reading.read(
      () => this.files.read(machine, this.path, this.reader ?? machine.usercode),
      (text) => this.held.set(readPropertyFile(text)),
    );
  }

  edit(change: (content: PropertyFile) => PropertyFile): void {
    this.held.update(change);
  }

  /** True when the machine has taken the new content. Until then the old one is kept. */
  async write(content: PropertyFile, failed: (why: string) => void): Promise<boolean> {
    if (this.isWriting()) return false;
    const state = this.reading.state();
    if (state !== 'done') {
      failed(state === 'under way' ? '' : state.failure);
      return false;
    }
    this.isWriting.set(true);
    const sent = await this.page.send(
      (machine) => this.writer.send(machine, content.toText(), this.path),
      (why) => {
        this.isWriting.set(false);
        failed(why);
      },
    );
    if (!sent) return false;
    this.isWriting.set(false);
    this.held.set(content);
    return true;
  }
}
