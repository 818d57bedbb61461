/**
 * The panels whose fields belong to the selected layers, to the active screen, and to all chosen screens together, as
 * those under the toolbar do.
 */
const PANELS = { layers: '.layer-attributes', screen: '.screen-attr', choice: '.tool-panel' } as const;

/**
 * Leaves the field in which something is being typed for these subjects, so that they get it. A key of the desk chooses
 * others without taking the focus from the field, which would then go and lose what it holds.
 */
export function leaveFieldOf(...subjects: (keyof typeof PANELS)[]): void {
  const { activeElement } = document;
  const isIn = (subject: keyof typeof PANELS) => activeElement?.closest(PANELS[subject]);
  if (activeElement instanceof HTMLElement && subjects.some(isIn)) activeElement.blur();
}
