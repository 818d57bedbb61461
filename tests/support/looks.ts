import { isStacked } from '../../simulator/model/layers/findLayers';
import type { SimulatedService } from '../../simulator/SimulatedService';
import { RegionFlag } from '../../web/veskos/foundation/enums/deviceData';
import type { LayerRecord } from '../../web/veskos/foundation/types/layer';
import { A, B, MAIN } from './showBench';

/** The two looks that "Main" starts with. */
export const PREPARED = ['Keynote', 'Panel', 'Presenter'];
export const OPENING = [
  ...['Audience', 'Backdrop left', 'Backdrop right', 'Interpreter', 'Remote guest', 'Slides left', 'Slides right'],
  ...['Speaker', 'Speaker'],
];

export const namesOf = (layers: readonly LayerRecord[] = [], region = RegionFlag.PGM) =>
  layers
    .filter(
      (layer) => isStacked(layer) && layer.layerIdObj.sceneType === region && layer.layerIdObj.screenGuid === MAIN,
    )
    .map(({ general }) => general.name)
    .sort();

export const readLookOnAir = ({ state }: Pick<SimulatedService, 'state'>) =>
  namesOf([A, B].flatMap((sn) => state.devices[sn]?.layerList ?? []));
