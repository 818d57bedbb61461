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
  // The keys are also served where no view is drawn.
  const field = globalThis.document?.activeElement;
  if (field && subjects.some((subject) => field.closest(PANELS[subject]))) (field as HTMLElement).blur();
}
