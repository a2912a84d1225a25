import { Injectable, computed, inject } from '@angular/core';
import { Refusal, changeFailureText, notSent } from '../failure';
import { Device } from '../device';
import { DevicePage } from '../device-page';
import { textsOf } from '../i18n/language';
import { EntryForm } from '../open-forms';
import { Reading } from '../reading';
import { DeviceAuthService } from '../services/device-sign-in';
import { noteSent, sureChange, wasSent } from '../save-onto';
import { AlertToastPresenter, Questions } from '../ui/alert-toast-presenter';
import { DeviceUser, UserChange } from './user-messages';
import { EMPTY_USER, USER_POLICY, UserForm, keptPassword, userFault } from './user-policy';
import { userview } from './userview.texts';

const FAULT = '后台出错，请稍后再试！';

/** The accounts of the device on screen, and the one that is being edited. */
@Injectable()
export class UserEditor {
  private readonly page = inject(DevicePage);
  private readonly auth = inject(DeviceAuthService);
  private readonly message = inject(AlertToastPresenter);
  readonly policy = inject(USER_POLICY);
  private readonly listQuery = inject(this.policy.listQuery);
  private readonly update = inject(this.policy.update);

  readonly reading = new Reading();
  readonly userData = this.page.perDevice<readonly DeviceUser[]>(() => []);
  private readonly typed = new EntryForm<UserForm>(() => EMPTY_USER);
  readonly form = this.typed.fields;
  /** The place in the list of the account whose code stands in the form: this account is changed or deleted. */
  readonly Index = computed(() => {
    const place = this.userData().findIndex(({ id }) => id === this.form().id);
    return place < 0 ? undefined : place;
  });

  constructor() {
    this.page.whenOpened(() => void this.open());
  }

  type(change: Partial<UserForm>): void {
    this.typed.change(change);
  }

  async refreshuser(): Promise<void> {
    if ((await this.load()) && this.policy.refreshClears) this.typed.open(EMPTY_USER);
  }

  private load(): Promise<boolean> {
    return this.reading.read(
      () => this.page.readToEdit((device) => this.listQuery.queryUser(device)),
      (users) => this.userData.set(users),
    );
  }

  itemClick(place: number): void {
    const user = this.userData()[place];
    if (!user) return;
    this.typed.open({ ...user, password: '' });
  }

  /**
   * Changes the account whose code stands in the form, or adds it when the device does not have it. Adding a code
   * that the device has would replace that account, even the only supervisor's, so the list is first read anew.
   */
  async saveuser(): Promise<void> {
    const form = this.form();
    const fault = userFault(form, this.policy);
    if (fault) return this.mention(fault);
    // A user who typed the code, instead of opening the listed account, may not know that the account exists.
    const known = this.userData().find(({ id }) => id === form.id && id === this.typed.before().id);
    await this.change('save', '用户信息更新成功！', async (device, questions) => {
      const change = await this.changeFor(device, form, known, questions);
      if (!change) return undefined;
      noteSent(device, accountFile(form), meaningOf(form));
      const user = { ...form, password: keptPassword(form, this.policy) };
      const send = () => this.update.updateUser(device, change, user);
      // After a lost answer the list shows an added account, but not whether a password was changed.
      if (change === 'update') await send();
      else await sureChange(send, () => this.isListed(device, form.id));
      return true;
    });
  }

  /** Resolves to undefined when the user, asked about it, leaves the device's account as it is. */
  private async changeFor(
    device: Device,
    form: UserForm,
    known: DeviceUser | undefined,
    questions: Questions,
  ): Promise<UserChange | undefined> {
    const users = await this.listQuery.queryUser(device, 'whole').catch(notSent);
    const present = users.find(({ id }) => id === form.id);
    if (!known) {
      if (!present) return 'add';
      const question = `${form.id} ${present.name}\n${textsOf(userview).listed}`;
      return (await questions.ask('提示', question)) ? 'update' : undefined;
    }
    const isKnown =
      !present ||
      [known, form].map(meaningOf).includes(meaningOf(present)) ||
      wasSent(device, accountFile(form), meaningOf(present));
    if (isKnown) return 'update';
    const stays = await questions.askWhoseStays(`${form.id} ${present.name}`);
    if (stays === 'theirs') {
      this.userData.set(users);
      this.typed.openSilently({ ...present, password: '' });
    }
    return stays === 'mine' ? 'update' : undefined;
  }

  async deleteuser(): Promise<void> {
    const user = this.userData()[this.Index() ?? -1];
    if (!user) return this.mention('请选择需要删除的数据行');
    const { id, name, roomid } = user;
    await this.change('delete', '用户信息删除成功！', async (device) => {
      const send = () => this.update.updateUser(device, 'delete', { id, name, roomid });
      await sureChange(send, async () => !(await this.isListed(device, id)));
      return true;
    });
  }

  private async isListed(device: Device, usercode: string): Promise<boolean> {
    const users = await this.listQuery.queryUser(device, 'whole');
    return users.some(({ id }) => id === usercode);
  }

  private async open(): Promise<void> {
    const isCurrent = this.page.moment();
    const { kind } = this.policy;
    const isSignedIn = await this.auth.signInOrLeave(this.page.device(), kind, isCurrent);
    if (isSignedIn && isCurrent()) await this.load();
  }

  /** Runs a change and tells how it went. `send` resolves to undefined when the user has decided against it. */
  private async change(
    work: 'save' | 'delete',
    done: string,
    send: (device: Device, questions: Questions) => Promise<true | undefined>,
  ): Promise<void> {
    if (this.page.refusesVisitor(textsOf(userview).visitor)) return;
    const form = this.form();
    const failed = (_: string, failure: unknown) => {
      const refusal =
        failure instanceof Refusal ? this.policy.refusals[work][failure.code] : undefined;
      this.mention(refusal ?? changeFailureText(failure, `${FAULT}\n`));
      // After a lost answer nobody knows what the device holds.
      void this.load();
    };
    const sent = await this.page.submit(async (device, questions) => {
      const isSent = await this.typed.whileSaving(() => send(device, questions));
      if (isSent && this.form() === form) this.clear();
      return isSent;
    }, failed);
    if (!sent?.value) return;
    this.mention(done);
    await this.load();
  }

  private clear(): void {
    this.typed.openSilently(EMPTY_USER);
  }

  private mention(text: string): void {
    void this.message.mention('提示', text);
  }
}

const accountFile = ({ id }: DeviceUser) => `user ${id}`;

function meaningOf({ name, type, roomid }: DeviceUser): string {
  return [name, type, roomid].join('^');
}
