/** On the dashboard's screen a page made for phones stands as a panel in the middle. */
export function showAsPanel(on: boolean, isNarrow = false): void {
  document.body.classList.toggle('app-panel', on);
  document.body.classList.toggle('app-panel-narrow', on && isNarrow);
}
