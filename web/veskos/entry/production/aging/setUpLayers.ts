/*
 * Creates the layers that the ageing presets are later saved from, one for each screen in each
 * region the device has. The requests go out one after another, and a refusal ends the run with
 * the text of its region. At the end the layer list is read again until the new layers show up in
 * it. The helpers that list a region's layers and shape a source also serve the multiviewer and
 * preset steps.
 */
import { putLayersCreate } from '../../../api/endpoints/layers';
import type { LayerAddParam } from '../../../device/placement/newLayerEntry';
import { loadsToPreview } from '../../../device/presets/presetRequests';
import { LayerTypeBit, RegionFlag } from '../../../foundation/enums/deviceData';
import type { MessageId } from '../../../foundation/messages/lookup';
import { DeviceStoreKey as Key } from '../../../foundation/stores/deviceStoreKey';
import { readDeviceBaseInfo, readDeviceLayerList } from '../../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../../foundation/types/layer';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import type { TestRun } from '../runner/productionTest';
import { needFor, untilRead } from './ageingRequests';

const { PGM, PVW } = RegionFlag;

interface RegionTexts {
  region: RegionFlag;
  madeId: MessageId;
  refusedId: MessageId;
}

/**
 * The program region comes first, so its layers exist on all screens before the first one for the
 * preview is requested.
 */
const WITH_PREVIEW: readonly RegionTexts[] = [
  { region: PGM, madeId: 'production-pgm-layer-created-success', refusedId: 'production-pgm-layer-created-error' },
  { region: PVW, madeId: 'production-pvw-layer-created-success', refusedId: 'production-pvw-layer-created-error' },
];
/** The texts for devices without a preview. */
const ON_AIR_ONLY: readonly RegionTexts[] = [
  { region: PGM, madeId: 'production-layer-created-success', refusedId: 'production-layer-created-error' },
];

/** The video layers of a region, on all screens. */
export const listLayersIn = (sn: string, region: RegionFlag) =>
  readDeviceLayerList(sn).filter(
    ({ layerIdObj }) => layerIdObj.sceneType === region && layerIdObj.type === LayerTypeBit.normal,
  );

/**
 * Puts the same source into both the general and the primary part of a new layer.
 */
export const toSource = ({ sourceId, sourceType }: SourceReference) => ({
  general: { sourceId, sourceType },
  primary: { sourceId, sourceType },
});

/** Covers every screen with one layer in each region. */
export async function setUpLayers(
  run: TestRun<never>,
  screens: readonly DeviceScreenInfo[],
  source: SourceReference,
): Promise<void> {
  const { sn } = run;
  const regions = loadsToPreview(readDeviceBaseInfo(sn)) ? WITH_PREVIEW : ON_AIR_ONLY;
  // With two screens, a device with a preview gets four layers and one without gets two.
  for (const { region, madeId, refusedId } of regions) {
    for (const [at, { screenId, mosaic }] of screens.entries()) {
      const entry: LayerAddParam = {
        sn,
        layerIdObj: { type: LayerTypeBit.normal, sceneType: region, attachScreenId: screenId },
        general: { name: '' },
        source: toSource(source),
        window: mosaic.window,
        keyPosition: null,
      };
      // The texts count screens from 1, and start over for the next region.
      const index = at + 1;
      await needFor(run, refusedId, putLayersCreate([entry], { sn }), { index });
      run.log(madeId, { index });
    }
  }
  // Counts the layers of a region over all screens, not screen by screen: two screens need at
  // least two in each region. More are accepted, so layers that were there before do not make the
  // wait fail.
  await untilRead(run, 'production-log30', [Key.layerList], () =>
    regions.every(({ region }) => listLayersIn(sn, region).length >= screens.length),
  );
}
