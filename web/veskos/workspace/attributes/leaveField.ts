// A key of the desk selects other layers or screens without taking the focus from the field in which somebody is typing.
// The field would then go and lose what it holds, so the key leaves it first, as a click elsewhere does.

/** Leaves the field in which something is being typed for the selected layers, so that they get it. */
export const leaveLayerField = () => leaveFieldIn('.layer-attributes');

/** Leaves the field in which something is being typed for the active screen or for its selected layers. */
export const leaveScreenField = () => leaveFieldIn('.layer-attributes, .screen-attr');

function leaveFieldIn(panels: string): void {
  const { activeElement } = document;
  if (activeElement instanceof HTMLElement && activeElement.closest(panels)) activeElement.blur();
}
