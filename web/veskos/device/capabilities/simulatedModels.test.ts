/*
 * Compares what the capability, card and connector readers answer for simulated devices with fixed
 * expectations. Each test first starts a live page through one helper, because the readers look
 * devices up in its stores. A table covers three devices, and the other tests cover a changed
 * description and the data that connectors carry.
 */
import { expect, test } from 'vitest';
import { startLivePage } from '../../../../tests/support/livePage';
import { SfpModuleKind } from '../../foundation/enums/cards';
import { DeviceWorkMode, LinkMode } from '../../foundation/enums/device';
import { LayerTypeBit } from '../../foundation/enums/deviceData';
import { InterfaceType } from '../../foundation/enums/interface';
import { ScreenSortWay, ScreenType } from '../../foundation/enums/screen';
import { LayerSourceType } from '../../foundation/enums/source';
import { readDeviceBaseInfo, readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { getSfpModuleKind } from '../cards/sfpModuleKind';
import { getDeviceSlotData } from '../cards/slotData';
import { getSubcardsWithInterfaces } from '../cards/subcardConnectors';
import { getDeviceInputList } from '../connectors/deviceInputs';
import { getAudioSwitchSupport } from './audioSwitch';
import { getImageQualityInterface, isAdvancedTimingClosable } from './interfaceFeatures';
import { isKeyframeDisabled, isLayerRoamSupported, isStillLayerSupported } from './layerFeatures';
import { getLinkModeResource, sumLinkCapacityResource } from './linkResources';
import { getConnectRotateLimit } from './rotateLimit';
import {
  getScreenFeatureSupport,
  isCustomScreenDeleteSupported,
  readScreenFeatureSupport,
  readScreenSortWay,
  screenPgmSourceCode,
} from './screenFeatures';

const [LARGE_PROCESSOR, ALL_IN_ONE_BOX, SMALL_DEVICE] = ['SIM30006A', 'SIM25116A', 'SIM29711A'];
const { normal, aux, bkg, logo, osd } = LayerTypeBit;

/**
 * The reads follow the awaited start because they take what the stores hold at that moment. An
 * absent device fails here with its serial number, but `consume` may still be undefined.
 */
async function loadDevice(sn: string) {
  const { service } = await startLivePage();
  const device = readDeviceBaseInfo(sn);
  if (!device) throw new Error(`There is no device ${sn}.`);
  return { service, device, consume: readDeviceXml(sn) };
}

/**
 * The answers of a device that offers next to nothing. Rows spread this first and name only what
 * differs. The spread is shallow, so a row that overrides `screen` must give all four of its
 * fields.
 */
const LITTLE = {
  screen: { PGMEdit: false, capture: false, resourceDisplay: false, layerTypes: [] },
  capturesInBypass: false,
  showsProgrammes: false,
  deletesMultiviewer: true,
  hasScreenAudio: false,
  sortWay: ScreenSortWay.default,
  hasStillLayers: false,
  isKeyframeDisabled: false,
  roamingLayers: [],
  rotateLimit: null,
  linkRoom: 0,
  linkCost: 0,
  sfpModule: SfpModuleKind.fallback,
  outputSlots: [],
  hasInputImageQuality: false,
  closesSdiTiming: false,
};

const VIDEO = { hasScreenAudio: true, hasInputImageQuality: true, closesSdiTiming: true };
const EDITABLE = { PGMEdit: true, capture: true, resourceDisplay: true };

// Later keys win over those of `LITTLE`. The last row needs `sortWay: undefined` because
// `readScreenSortWay` gives nothing when a description has no screen section, and the default
// order only when it has one.
test.for([
  {
    sn: LARGE_PROCESSOR,
    type: ScreenType.normal,
    expected: {
      ...LITTLE,
      ...VIDEO,
      screen: { ...EDITABLE, layerTypes: [normal, bkg, logo, osd] },
      showsProgrammes: true,
      deletesMultiviewer: false,
      sortWay: ScreenSortWay.createTime,
      hasStillLayers: true,
      roamingLayers: [normal],
      rotateLimit: { hLimit: 4096, vLimit: 4096 },
      linkRoom: 48,
      linkCost: 35,
      sfpModule: SfpModuleKind.pluggableQSFP,
      outputSlots: ['OUT 1', 'OUT 2', 'OUT 3', 'OUT 4'],
    },
  },
  {
    sn: ALL_IN_ONE_BOX,
    type: ScreenType.LED,
    expected: {
      ...LITTLE,
      ...VIDEO,
      screen: { ...EDITABLE, layerTypes: [normal, logo, osd] },
      roamingLayers: [normal],
    },
  },
  { sn: SMALL_DEVICE, type: ScreenType.normal, expected: { ...LITTLE, sortWay: undefined } },
])('what $sn can do', async ({ sn, type, expected }) => {
  const { device, consume } = await loadDevice(sn);
  const inputs = getDeviceInputList(device);
  // Stays undefined where no input has this type, and `closesSdiTiming` is then false.
  const sdi = inputs.data.find((input) => input.type === InterfaceType.SDI_12G);
  const { sourceTypes, ...screen } = getScreenFeatureSupport(sn, type);
  // Without a description the screen readers fall back to features that are off, empty lists and a
  // multiviewer that may be deleted. `LITTLE` expects the same, so a description that never
  // arrived could otherwise go unnoticed.
  expect(consume).toBeDefined();
  // Capture is asked again for bypass mode, which turns it off even where `screen.capture` is
  // true. Arrays are compared in order, so `roamingLayers` must keep the order of the list that is
  // filtered.
  expect({
    screen,
    capturesInBypass: readScreenFeatureSupport(consume, type, DeviceWorkMode.ByPass).capture,
    showsProgrammes: sourceTypes.includes(screenPgmSourceCode(LayerSourceType.PGM, ScreenType.normal)),
    deletesMultiviewer: isCustomScreenDeleteSupported(sn, ScreenType.MVR),
    hasScreenAudio: getAudioSwitchSupport({ consume, xmlType: 'screen', type }).isSupport,
    sortWay: readScreenSortWay(consume, device.modelId),
    hasStillLayers: isStillLayerSupported(sn, device.modelId),
    isKeyframeDisabled: isKeyframeDisabled(sn),
    roamingLayers: [normal, aux, bkg].filter((layerType) => isLayerRoamSupported(consume, layerType)),
    rotateLimit: getConnectRotateLimit([sn]).limit,
    linkRoom: getLinkModeResource(sn, LinkMode.dualMode).SingleResource,
    linkCost: sumLinkCapacityResource(sn, inputs.data),
    sfpModule: getSfpModuleKind(sn),
    outputSlots: getDeviceSlotData(device).outputSlotData.map(({ name }) => name),
    hasInputImageQuality: inputs.data.some((input) => getImageQualityInterface(consume, input)),
    closesSdiTiming: !!sdi && isAdvancedTimingClosable({ consume, subcardModelId: sdi.modelId, type: sdi.type }),
  }).toEqual(expected);
});

test('the answers follow an upgrade of the device, and its twin keeps its own', async () => {
  const { service } = await loadDevice(LARGE_PROCESSOR);
  const features = '<Features><Device><VPU><Keyframe Disable="1"/></VPU></Device></Features>';
  const documents = { 'device/feature.xml': `<Vexhub><Device>${features}</Device></Vexhub>` };
  service.cause(LARGE_PROCESSOR, 'description', { documents, version: 'V99.0.0' });
  // The new description takes effect asynchronously, hence the polling. The table expects false
  // for this device, so true comes from the upgrade.
  await expect.poll(() => isKeyframeDisabled(LARGE_PROCESSOR)).toBe(true);
  // Asked after the poll, because a change that spilled over could not show before the upgrade has
  // arrived.
  expect(isKeyframeDisabled('SIM30006B')).toBe(false);
});

test('the connectors of a card carry what is known of their interfaces', async () => {
  await loadDevice(LARGE_PROCESSOR);
  const [card] = getSubcardsWithInterfaces(LARGE_PROCESSOR);
  // Other keys are ignored, and the width may be any number. A missing card or connector gives
  // undefined, which fails the match.
  expect(card?.connectors?.[0]).toMatchObject({
    sn: LARGE_PROCESSOR,
    index: 0,
    actualThumbTiming: { width: expect.any(Number) },
  });
});
