import { isStacked } from '../../../../simulator/model/layers/findLayers';
import type { RegionFlag } from '../../../../web/veskos/foundation/enums/deviceData';
import type { LayerRecord } from '../../../../web/veskos/foundation/types/layer';
import { useEditorStore } from '../../../../web/veskos/layers/layerEditorStore';
import { A, B, MAIN } from '../../showBench';
import type { Stage } from '../Stage';

type Layer = Pick<LayerRecord, 'layerIdObj' | 'window' | 'source'> & { sn: string };

/** All that an audience sees of the screen "Main", in an order that does not depend on ids. */
const readLook = (layers: readonly Layer[], region: RegionFlag) =>
  layers
    .filter((one) => isStacked(one as never))
    .filter(({ layerIdObj }) => layerIdObj.sceneType === region && layerIdObj.screenGuid === MAIN)
    .map(({ sn, window: { x, y, width, height }, source }) => {
      return `${sn.at(-1)} ${x},${y} ${width}x${height} source ${source.general.sourceId}`;
    })
    .sort();

export const readDeviceLook = ({ device }: Stage, region: RegionFlag) =>
  readLook(
    [A, B].flatMap((sn) => device(sn).layerList.map((one) => ({ ...one, sn }))),
    region,
  );

export const readPageLook = (region: RegionFlag) => readLook(useEditorStore.getState().layerList, region);
