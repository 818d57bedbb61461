// Reads what a device offers for placing layers.
import { DeviceWorkMode } from '../../foundation/enums/device';
import type { LayerTypeBit } from '../../foundation/enums/deviceData';
import { LayerAspectRatio, type LayerScaleMode } from '../../foundation/enums/layer';
import { isMember } from '../../foundation/enums/memberName';
import type { Description } from '../utils/xml/readers';

export function isScaleModeSupported(description: Description, type: LayerTypeBit, mode: LayerScaleMode): boolean {
  const modes = description?.layer(type)?.child('ScaleMode');
  return Boolean(modes?.supports() && modes.numbers('Enum').includes(mode));
}

/**
 * Lists the aspect ratios that can be chosen for a layer of this type, that of the source first. The list is empty when
 * none can be chosen.
 */
export function readAspectRatioModes(description: Description, type: LayerTypeBit): LayerAspectRatio[] {
  const section = description?.layer(type)?.child('AspectRatio');
  const listed = section?.supports() ? section.numbers('AspectRatioType.Enum') : [];
  const isOriginal = (mode: number) => Number(mode === LayerAspectRatio.OriginalRatio);
  return listed.filter((mode) => isMember(LayerAspectRatio, mode)).sort((a, b) => isOriginal(b) - isOriginal(a));
}

export type TemplateLimits = NonNullable<ReturnType<typeof readTemplateLimits>>;

const DEFAULT_GRID = { value: 2, max: 12 };

/**
 * Reads the limits for the grid of a layout, which arranges layers in cells. Gives nothing for a device without
 * layouts.
 */
export function readTemplateLimits(description: Description) {
  const section = description?.feature()?.child('Features.Layer.LayerTemplate');
  return (
    section && {
      maxCellRow: section.number('TemplateOutputRow.Max') ?? DEFAULT_GRID.max,
      maxCellCol: section.number('TemplateOutputColumn.Max') ?? DEFAULT_GRID.max,
      defaultRow: section.number('TemplateOutputRow.Value') ?? DEFAULT_GRID.value,
      defaultCol: section.number('TemplateOutputColumn.Value') ?? DEFAULT_GRID.value,
      showMarginOut: section.supports('TemplateMarginOut'),
    }
  );
}

/** The limits of the editor for templates of a multiviewer. */
export interface MvrTemplateLimits {
  maxCellRow: number;
  maxCellCol: number;
  defaultRow: number;
  defaultCol: number;
  /** Whether there is a margin between the windows and the edge of the screen, and a gap between the windows. */
  showMarginOuter: boolean;
  showMarginInner: boolean;
  maxMargin: number;
  /** Whether a cell can be meant for one kind of source. */
  showType: boolean;
  /** How many windows can show inputs. Absent when there is no such limit. */
  fixedInputMax?: number;
}

const SWITCHER_LIMITS: MvrTemplateLimits = {
  maxCellRow: 12,
  maxCellCol: 12,
  defaultRow: 6,
  defaultCol: 6,
  showMarginOuter: true,
  showMarginInner: true,
  maxMargin: 56,
  showType: true,
};

/** Reads the limits for templates. Only splicing devices describe them. */
export function readMvrTemplateLimits(
  description: Description,
  workMode: DeviceWorkMode | undefined,
): MvrTemplateLimits {
  const layer = description?.feature()?.child('Features.Layer');
  const section = layer?.child('LayerTemplate');
  if (workMode !== DeviceWorkMode.splicer || !section) return SWITCHER_LIMITS;
  return {
    ...SWITCHER_LIMITS,
    fixedInputMax: layer?.number('TemplateFixedInputCount.Value'),
    maxCellRow: section.number('TemplateOutputRow.Max') ?? SWITCHER_LIMITS.maxCellRow,
    maxCellCol: section.number('TemplateOutputColumn.Max') ?? SWITCHER_LIMITS.maxCellCol,
    defaultRow: section.number('TemplateOutputRow.Value') ?? SWITCHER_LIMITS.defaultRow,
    defaultCol: section.number('TemplateOutputColumn.Value') ?? SWITCHER_LIMITS.defaultCol,
    showMarginInner: section.supports('TemplateMarginIn'),
    showMarginOuter: section.supports('TemplateMarginOut'),
    showType: false,
  };
}
