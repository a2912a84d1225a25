const FROM_HOUR = 18;
const EVERY_MS = 5000;

/** In the evening a controller under manual control is told its relays again and again. */
export class EveningRepeat {
  private timer?: ReturnType<typeof setInterval>;
  private sending?: Promise<void>;

  /** Does nothing before the evening; the hour is not looked at again. */
  start(send: () => Promise<void>): void {
    this.stop();
    if (new Date().getHours() < FROM_HOUR) return;
    this.timer = setInterval(() => {
      this.sending ??= send().finally(() => (this.sending = undefined));
    }, EVERY_MS);
  }

  stop(): void {
    clearInterval(this.timer);
  }

  /** Ends it for a command that takes its place: an older one still on its way must not come in last. */
  async giveWay(): Promise<void> {
    this.stop();
    await this.sending;
  }
}
