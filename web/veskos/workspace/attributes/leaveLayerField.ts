/**
 * Leaves the field in which something is being typed for the selected layers, so that they get it. A key of the desk
 * selects others without taking the focus from the field, which would then go and lose what it holds.
 */
export function leaveLayerField(): void {
  const { activeElement } = document;
  if (activeElement instanceof HTMLElement && activeElement.closest('.layer-attributes')) activeElement.blur();
}
