import { useMemo } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { findInterface } from '../../device/timing/connectorLabel';
import { TimingForm } from '../../device/timing/TimingForm';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isOutputTimingMixed } from '../allocation/outputTiming';
import { applyScreenTiming, listTimedScreens } from './applyScreenTiming';

/** The timing that all outputs of a screen send. The members of a group of screens get theirs together. */
export function ScreenTimingSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const [interfaceLists] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.interfaceList);
  const [descriptions] = useDeviceStoresByKey(screen.snList, DeviceStoreKey.xml);
  // Their state may bar a change.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.baseInfo);
  const interfaces = useMemo(() => listBoundingFirst(screen), [screen, interfaceLists, descriptions]);
  const [first] = listTimedScreens(screen);
  const [reference] = interfaces;
  if (!first || !reference) {
    return <p className="timing-note screen-timing-empty">{formatMessage({ id: 'screen-timing-no-output' })}</p>;
  }

  // The outputs tell what is sent. A screen keeps what was chosen for it last.
  const { presetThumbTiming: thumbTiming, presetTiming: timing, timingSelect } = reference;
  return (
    <TimingForm
      name={screen.guid}
      stored={{ thumbTiming, timing, select: timingSelect.select }}
      interfaces={interfaces}
      isMixed={isOutputTimingMixed(interfaces)}
      obstacle={findTimingObstacle(screen)}
      apply={(choice) => applyScreenTiming(screen, choice)}
    />
  );
}

function findTimingObstacle({ snList }: ScreenRecord): MessageId | undefined {
  const ofDevice = snList.map(findDeviceObstacle).find(Boolean);
  return ofDevice ?? (snList.every((sn) => readDeviceXml(sn)) ? undefined : 'screen-timing-not-described');
}

/** In a group of screens the connector of the smallest capacity bounds what all can send. */
function listBoundingFirst(screen: ScreenRecord): DeviceInterface[] {
  const interfaces = listTimedScreens(screen)
    .flatMap(({ mosaic }) => mosaic.outputs)
    .flatMap(({ sn, interfaceId }) => {
      const record = findInterface(sn, interfaceId);
      return record ? { ...record, sn } : [];
    });
  return screen.isSuperScreen ? sortScreenInterfacesByCapacity(interfaces) : interfaces;
}

const capacityOf = ({ auxiliaryInfo }: DeviceInterface) => auxiliaryInfo.connectorInfo.capacity;

export const sortScreenInterfacesByCapacity = (interfaces: readonly DeviceInterface[]): DeviceInterface[] =>
  interfaces.toSorted((a, b) => capacityOf(a) - capacityOf(b));
