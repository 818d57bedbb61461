import { useShallow } from 'zustand/react/shallow';
import type { Tone } from '../../../../kit/controls/smallControls';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { toShownStage, useProjectDeviceStore } from '../../../api/stores/projectDevices';
import { getScreensWithOutputs } from '../../../device/screenRules/screenLookup';
import { DeviceBusinessState } from '../../../foundation/enums/device';
import { colon } from '../../../foundation/messages/colon';
import type { FormatMessage } from '../../../foundation/messages/lookup';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import type { DeviceRecord } from '../../../foundation/types/device';
import type { ScreenRecord } from '../../../foundation/types/screenRecord';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { lostSourcesOnAirAtom } from '../../../layers/lostSources';
import { useScreenStore } from '../../../screens/stores/screenStore';
import { CONDITION_TEXTS, CONDITION_TONES, type DeviceCondition, getDeviceCondition } from './deviceCondition';
import { useIsConnected } from './useDeviceCondition';

/** The sign of a device, which every page shows: a colour, and few words unless all is well. */
export interface DeviceSign {
  sn: string;
  name: string;
  tone: Tone;
  text: string;
  /** The full text of the sign. */
  title: string;
}

interface SignFacts {
  condition: DeviceCondition;
  /** The names of the device's sources that are on air and have no signal. */
  lostSources: readonly string[];
  /** The names of the screens of which the device drives outputs. */
  screens: readonly string[];
}

type Device = Pick<DeviceRecord, 'sn' | 'deviceName' | 'status' | 'subStatus'>;

const { isTake, isScenePresets, isSceneKeyFraming, isBusy } = DeviceBusinessState;

/**
 * Whether a device is busy with a take or a load. These are the normal work of a show, and the page shows them where
 * they were started.
 */
const isAtShow = ({ status, subStatus }: Device) =>
  status === isTake || status === isScenePresets || (status === isBusy && subStatus?.includes(isSceneKeyFraming));

/** Gives the sign of a device. A fault that the audience can see comes before everything else that is known of it. */
export function describeSign(device: Device, facts: SignFacts, formatMessage: FormatMessage): DeviceSign {
  const { sn, deviceName: name } = device;
  const { lostSources, screens } = facts;
  const condition = facts.condition === 'busy' && isAtShow(device) ? 'online' : facts.condition;
  const state = formatMessage({ id: CONDITION_TEXTS[condition] });
  const sign = (tone: Tone, text: string, full = text || state) => ({
    sn,
    name,
    tone,
    text,
    title: `${name}${colon()}${full}`,
  });

  if (condition === 'offline' && screens.length > 0) {
    const names = screens.join(', ');
    return sign('attention', state, formatMessage({ id: 'frame-device-missed' }, { names }));
  }
  if (lostSources.length > 0 && !['unknown', 'offline', 'invalid'].includes(condition)) {
    return sign('attention', formatMessage({ id: 'frame-source-lost' }, { names: lostSources.join(', ') }));
  }
  // A lost connection has a notice of its own, so the sign needs no words for it.
  return sign(CONDITION_TONES[condition], condition === 'online' || condition === 'unknown' ? '' : state);
}

const listDrivenScreens = (sn: string, screens: readonly ScreenRecord[]) =>
  getScreensWithOutputs(screens.filter(({ isSuperScreen, snList }) => !isSuperScreen && snList.includes(sn))).map(
    ({ name }) => name,
  );

/** Gives the colour of a device's condition. One that the show misses is amber, and not as quiet as a spare one. */
export function useConditionTone(sn: string, condition: DeviceCondition): Tone {
  const isMissed = useScreenStore(
    ({ allScreen }) => condition === 'offline' && listDrivenScreens(sn, allScreen).length > 0,
  );
  return isMissed ? 'attention' : CONDITION_TONES[condition];
}

/** Gives the signs of the project's devices, in the order of the project. */
export function useDeviceSigns(): DeviceSign[] {
  const formatMessage = useFormatMessage();
  const isConnected = useIsConnected();
  const devices = useDeviceListStore(({ deviceList }) => deviceList);
  // Only the stages are followed: loading counts up on every device, and only a new stage changes a sign.
  const stages = useProjectDeviceStore(
    useShallow(({ readiness }) => devices.map(({ sn }) => toShownStage(readiness[sn]))),
  );
  const lost = useAtomValue(lostSourcesOnAirAtom);
  const allScreens = useScreenStore(({ allScreen }) => allScreen);
  return devices.map((device, at) => {
    const facts = {
      condition: getDeviceCondition(device, stages[at], isConnected),
      lostSources: lost[device.sn] ?? [],
      screens: listDrivenScreens(device.sn, allScreens),
    };
    return describeSign(device, facts, formatMessage);
  });
}

export const isInTrouble = ({ tone }: DeviceSign) => tone === 'attention' || tone === 'error';
