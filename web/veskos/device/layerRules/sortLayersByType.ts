import { LayerTypeBit } from '../../foundation/enums/deviceData';

interface SortedLayer {
  serial: number;
  layerIdObj: { type: LayerTypeBit };
}

const { bkg, fill, normal, aux, logo, osd } = LayerTypeBit;

/** Sorts layers in the order of their desk keys. Multiviewer, echo and cut layers get no keys and are left out. */
export function sortLayersByType<Layer extends SortedLayer>(layers: readonly Layer[]): Layer[] {
  const ofType = (...types: LayerTypeBit[]) => layers.filter(({ layerIdObj }) => types.includes(layerIdObj.type));
  const bySerial = (a: Layer, b: Layer) => a.serial - b.serial;
  return [
    ofType(bkg),
    ofType(fill, normal).sort(bySerial),
    ofType(aux).sort(bySerial),
    ofType(logo),
    ofType(osd),
  ].flat();
}
