// The templates that a device keeps for its texts, and their use on a screen.

import type { Point } from '../../../common/geometry/shapes';
import { OnOff } from '../../foundation/enums/screen';
import type { LayerOsd, OsdPresetReference, OsdTemplate } from '../../foundation/types/osd';

/** Notes on a record which template it was made from. One that names a template already only takes its new name. */
export function withPresetReference<Content extends { preset?: OsdPresetReference }>(
  record: Content | undefined,
  preset: (Pick<OsdTemplate, 'id'> & Partial<Pick<OsdTemplate, 'isUsed' | 'name'>>) | undefined,
): Content | undefined {
  if (!record || !preset) return record;
  const { id, isUsed = OnOff.off, name = '' } = preset;
  return { ...structuredClone(record), preset: { ...(record.preset ?? { id, isUsed }), name } };
}

/** Gives what a template shows on a screen with this corner, from which its texts are placed. */
export function placeTemplate(template: OsdTemplate, { x, y }: Point): LayerOsd {
  const { osdInfo, ...others } = template.preset;
  const components = (osdInfo.text?.components ?? []).map(({ position, ...component }) => ({
    ...component,
    position: { ...position, x: position.x + x, y: position.y + y },
  }));
  const placed = { ...others, osdInfo: { ...osdInfo, text: { components } } };
  return withPresetReference(placed, template) ?? placed;
}
