/** Shows a page that was made for phones as a panel in the middle of the dashboard's screen. */
export function showAsPanel(on: boolean, isNarrow = false): void {
  document.body.classList.toggle('app-panel', on);
  document.body.classList.toggle('app-panel-narrow', on && isNarrow);
}
