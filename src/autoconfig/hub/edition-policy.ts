import { Device } from '@core/device';
import { ConfigDraft, ConfigReader } from '../store/config-draft';

export interface Fault {
  title: string;
  text: string;
}

/** Where the editions' hubs differ: the file, when it is read, and what makes it fit to be sent. */
export interface HubPolicy {
  /** Throws when the zone's number cannot name a file. */
  fileOf(serial: string): string;
  /** The controller's text as the store reads it, and back. */
  open(reply: string): string;
  seal(text: string): string;
  /** Whether the controller's text reaches to its end. */
  hasEnd(reply: string): boolean;
  /** What a controller without a file, or one that is reset, begins with. */
  readonly newConfig: string;
  /** The file is to be read at the next opening. */
  needsReading(device: Device): boolean;
  setNeedsReading(device: Device, needed: boolean): void;
  /** What the controller could not work with. */
  findFault(config: ConfigReader): Fault | undefined;
  /** Brings the configuration into the state in which it is sent, to a device that has a version already. */
  complete(draft: ConfigDraft, versionThere?: string): void;
}
