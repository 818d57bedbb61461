import { CAPACITY_MODE_LABELS } from '../../../device/capabilities/connectorCapacity';
import { readPlaceTraits } from '../../../device/capabilities/layerFeatures';
import { getScreenFeatureSupport } from '../../../device/capabilities/screenFeatures';
import { isProgrammeEdited, isProgrammeOpen } from '../../../device/layerRules/programmeGuard';
import { getSceneSubcardResources } from '../../../device/resources/screenResources';
import { findShare, isOnAll, isOnAny, readCommon } from '../../../device/screenRules/commonState';
import { findDeviceObstacle } from '../../../device/settings/deviceRules';
import { AudioMuteState } from '../../../foundation/enums/audio';
import { DeviceOnlineState } from '../../../foundation/enums/device';
import { RegionFlag } from '../../../foundation/enums/deviceData';
import { ScreenType } from '../../../foundation/enums/screen';
import { bottomInterfaceKey } from '../../../foundation/ids/interfaceKey';
import { readDeviceBaseInfo, readDeviceXml } from '../../../foundation/stores/readDeviceSections';
import { DEFAULT_MVR_BACKGROUND as BLACK, DEFAULT_SCREEN_BACKGROUND } from '../../../foundation/tables/canvasLimits';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { areLayersKnown } from '../../../layers/lookups/areLayersKnown';
import type { ResourceNotice } from '../../../layers/resourceNotices';
import type { ScreenViewConfig } from '../../../screens/canvas/getScreenViewOptions';
import { toLedOutputLayoutItems, toOutputLayoutItems } from '../../../screens/canvas/outputLayoutItems';
import { getAudioScene } from '../../../screens/settings/screenAudio';
import type { CanvasInput } from './canvasInput';
import { type CanvasOutput, type CardResources, isSameWindow, type ViewWindow } from './canvasScene';
import type { WindowPlace } from './layoutScreens';

/** The marks that a multiviewer lacks. It stands alone on its page, and is never on air. */
const WITHOUT_SHOW = { showActiveBorder: false, showPGMPVMTag: false, showFullscreenButton: false };

export function toViewWindow(
  { screen, ...place }: WindowPlace,
  options: ScreenViewConfig,
  input: CanvasInput,
): ViewWindow {
  const { guid } = screen;
  const { sceneType } = place;
  const isProgramme = sceneType === RegionFlag.PGM;
  const notice = input.notices.find((each) => each.guid === guid && each.screenScene === sceneType);
  // A take is not told as being busy: it shows in the picture, which must not be covered.
  const blockage = input.screensBlockage.find((each) => each.guid === guid && !each.isTransparent);
  return {
    ...place,
    guid,
    name: screen.name,
    background:
      screen.type === ScreenType.MVR
        ? (readCommon(screen, ({ backgroundColor }) => backgroundColor) ?? BLACK)
        : DEFAULT_SCREEN_BACKGROUND,
    outputs: listOutputs(screen, notice).map((output) =>
      // The outputs of a multiviewer get no name, as its windows have titles of their own in that corner.
      screen.type === ScreenType.MVR ? { ...output, name: '' } : output,
    ),
    options: screen.type === ScreenType.MVR ? { ...options, ...WITHOUT_SHOW } : options,
    isActive: isSameWindow({ guid, sceneType }, input.activatedScreen),
    isFrozen: isProgramme && isOnAny(screen, ({ freeze }) => freeze),
    isBlack: isProgramme && isOnAll(screen, ({ ftb }) => ftb.enable),
    isPgmEdit: isProgramme && isProgrammeEdited(screen),
    isProgrammeOpen: isProgramme && isProgrammeOpen(screen),
    isLocked: input.screenSenseLock,
    busyTips: blockage?.message ?? [],
    isVeiled: blockage !== undefined && findDeviceObstacle('switch', ...screen.snList) !== undefined,
    offlineDevices: screen.snList.flatMap((sn) => {
      const device = readDeviceBaseInfo(sn);
      return device?.online === DeviceOnlineState.online ? [] : (device?.deviceName ?? sn);
    }),
    unknownDevices: screen.snList.flatMap((sn) => {
      const device = readDeviceBaseInfo(sn);
      const isExplained = device?.online !== DeviceOnlineState.online;
      return isExplained || areLayersKnown(sn) ? [] : device.deviceName;
    }),
    resources: listResources(screen, sceneType, input),
    notice: notice?.msg,
    programmeAudio: isProgramme ? findProgrammeAudio(screen) : undefined,
  };
}

function findProgrammeAudio(screen: ScreenRecord) {
  const audio = findShare(screen, screen.sn)?.audio;
  const source = audio?.source?.find(({ sceneType }) => sceneType === RegionFlag.PGM);
  return source && getAudioScene(screen) === RegionFlag.PVW
    ? { ...source, sn: screen.sn, isMuted: audio?.isMute === AudioMuteState.mute }
    : undefined;
}

function listOutputs(screen: ScreenRecord, notice: ResourceNotice | undefined): CanvasOutput[] {
  const { type, canvasInfoList, mosaic } = screen;
  const marked = notice?.overResourceOutputs.map(({ sn, id }) => bottomInterfaceKey({ sn, interfaceId: id })) ?? [];
  const items =
    type === ScreenType.LED && canvasInfoList?.length
      ? toLedOutputLayoutItems(canvasInfoList)
      : toOutputLayoutItems(mosaic.outputs);
  return items.map(({ id, name, deviceSn, deviceName, layout, seam }) => ({
    id,
    name,
    sn: deviceSn,
    deviceName,
    layout,
    seam,
    isOverResource: marked.includes(id),
    isUnknown: !areLayersKnown(deviceSn),
  }));
}

function listResources({ guid, sn, type }: ScreenRecord, sceneType: RegionFlag, input: CanvasInput): CardResources[] {
  if (!input.areResourcesShown || !getScreenFeatureSupport(sn, type).resourceDisplay) return [];
  const resources = input.screenResourceModel.find((group) => group.guid === guid);
  return (getSceneSubcardResources(resources, sceneType)?.deviceRes ?? []).flatMap(
    ({ sn: deviceSn, deviceName, subCardsData: cards }) => {
      const { hasMainLayers, hasSlots } = readPlaceTraits(readDeviceXml(deviceSn));
      return cards.map(({ name, usedCount, totalCount, mainUsedCount, capacityMode }) => ({
        name: hasSlots ? `${deviceName} ${name}` : deviceName,
        usedCount,
        totalCount,
        mainUsedCount: hasMainLayers ? mainUsedCount : undefined,
        capacity: capacityMode === undefined ? undefined : CAPACITY_MODE_LABELS[capacityMode],
      }));
    },
  );
}
