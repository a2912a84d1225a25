const FROM_HOUR = 18;
const EVERY_MS = 5000;

/** In the evening a controller under manual control is told its relays again and again. */
export class EveningRepeat {
  private timer?: ReturnType<typeof setInterval>;
  private isSending = false;

  /** Does nothing before the evening; the hour is not looked at again. */
  start(send: () => Promise<unknown>): void {
    this.stop();
    if (new Date().getHours() < FROM_HOUR) return;
    this.timer = setInterval(() => {
      if (this.isSending) return;
      this.isSending = true;
      void send().finally(() => (this.isSending = false));
    }, EVERY_MS);
  }

  stop(): void {
    clearInterval(this.timer);
  }
}
