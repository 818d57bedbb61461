/*
 * Prepares a device for ageing in a fixed order: cards, connectors, screens, layers, multiviewer,
 * presets. Each step builds on what the ones before have left on the device, and the screens and
 * sources found on the way are handed on to the later steps. A step that fails ends the set-up,
 * except for the multiviewer, which logs its fault and lets the presets follow.
 */
import { compareByPlace } from '../../../device/connectors/compareByPlace';
import { SubcardType } from '../../../foundation/enums/cards';
import { ModelId } from '../../../foundation/enums/device';
import { ConnectorBackupRole } from '../../../foundation/enums/deviceData';
import { memberName } from '../../../foundation/enums/memberName';
import { LayerSourceType } from '../../../foundation/enums/source';
import {
  readDeviceBaseInfo,
  readDeviceInterfaceList,
  readDeviceSubcardList,
} from '../../../foundation/stores/readDeviceSections';
import type { SourceReference } from '../../../foundation/types/layer';
import { untilDeviceIsLoaded } from '../device/followDevice';
import { hasSignal } from '../device/interfaceTools';
import { productionTest, type TestRun } from '../runner/productionTest';
import { AGEING_INPUT_CARDS, checkAgeingCards, listOnlineCards } from './checkAgeingCards';
import { setUpConnectors } from './setUpConnectors';
import { setUpLayers } from './setUpLayers';
import { setUpMultiviewer } from './setUpMultiviewer';
import { setUpPresets } from './setUpPresets';
import { setUpScreens } from './setUpScreens';

/** One connector of each of the first input cards, with a signal where the card has any. */
function listPresetSources(sn: string): SourceReference[] {
  // Sorted before the cut, so the lowest slots win whatever the order of the card list: online
  // input cards in slots 5, 1, 3 and 2 give 1, 2 and 3.
  const slots = listOnlineCards(readDeviceSubcardList(sn), SubcardType.Input)
    .map(({ slotId }) => slotId)
    .sort((a, b) => a - b)
    .slice(0, AGEING_INPUT_CARDS);
  // Connectors that are not in main use are left out, so a preset is never built on one that its
  // card does not drive.
  const inputs = readDeviceInterfaceList(sn)
    .filter(({ auxiliaryInfo }) => auxiliaryInfo.connectorInfo.workMode === ConnectorBackupRole.main)
    .sort(compareByPlace);
  return slots.flatMap((slotId) => {
    const own = inputs.filter(({ interfaceIdObj }) => interfaceIdObj.slotId === slotId);
    // A connector with a signal is preferred. Without any, the first by place is taken, and a card
    // without a main connector adds no source, which leaves fewer than three.
    const chosen = own.find(hasSignal) ?? own[0];
    return chosen ? { sourceId: chosen.interfaceId, sourceType: LayerSourceType.input } : [];
  });
}

async function setUpAgeing(run: TestRun<never>): Promise<void> {
  const { sn, log } = run;
  await untilDeviceIsLoaded(run);
  const device = readDeviceBaseInfo(sn);
  const modelId = device?.modelId;
  log('production-log32', {
    deviceName: device?.deviceName ?? sn,
    model: (modelId !== undefined && memberName(ModelId, modelId)) || String(modelId),
  });
  // Until here nothing on the device has changed. From now on its show is gone.
  await checkAgeingCards(run);
  // Has to come before the sources are listed, as it changes which connectors are in main use, and
  // listPresetSources picks from those alone.
  await setUpConnectors(run);
  const screens = await setUpScreens(run);
  const sources = listPresetSources(sn);
  // Without any source the layers are still created, with an empty one, since the presets are
  // saved from these layers.
  await setUpLayers(run, screens, sources[0] ?? { sourceId: 0, sourceType: LayerSourceType.empty });
  await setUpMultiviewer(run, screens[0]);
  await setUpPresets(run, screens, sources);
}

/** Gives the device under test the screens, layers and presets with which it is aged. */
export const AGEING_SET_UP = productionTest<never>({
  key: 'agingSetUp',
  titleId: 'production-aging-set-up',
  buttonId: 'production-burn-in-click-enter',
  stepIds: ['production-aging-set-up-step1', 'production-aging-set-up-step2'],
  passId: 'production-log3',
  runningId: 'production-burn-in-config-in-progress',
  judge: 'test',
  run: setUpAgeing,
});
