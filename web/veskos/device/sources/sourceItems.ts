import type { Size } from '../../../common/geometry/shapes';
import { type LayerSourceTabLabel, LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import type { SourceReference } from '../../foundation/types/layer';
import type { ThreeDInfo } from '../geometry/sourceLayerSize';

/** A source with all that is needed to make a new layer from it. A size of 0 is unknown. */
export interface SourceItem extends SourceReference, Size {
  name: string;
  sn: string;
  threeDInfo?: ThreeDInfo;
  /** The tab from which the source was taken: a picture becomes a background only from the tab for backgrounds. */
  sourceTab?: LayerSourceTabLabel;
}

interface Input extends Pick<InterfaceRecord, 'interfaceId' | 'sn'> {
  general?: { name: string };
  actualThumbTiming?: Size;
  presetThumbTiming?: Size;
}

/** Gives the first of the interfaces as a source. */
export function toInputSourceItem(interfaces: readonly Input[] | undefined): SourceItem | null {
  const input = interfaces?.[0];
  if (!input) return null;
  const { actualThumbTiming: actual, presetThumbTiming: preset } = input;
  const timing = actual?.width && actual.height ? actual : preset;
  return {
    sourceType: LayerSourceType.input,
    sourceId: input.interfaceId,
    name: input.general?.name ?? '',
    width: timing?.width ?? 0,
    height: timing?.height ?? 0,
    sn: input.sn,
  };
}
