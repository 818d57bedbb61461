import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { findDeviceObstacle } from '../../device/settings/deviceRules';
import { getConnectorTypeName } from '../../device/timing/connectorLabel';
import { isSilent } from '../../device/timing/sdiPartner';
import { TimingForm } from '../../device/timing/TimingForm';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { isOutputTimingMixed } from '../allocation/outputTiming';
import { applyScreenTiming, listTakers } from './applyScreenTiming';
import { useScreenOutputs } from './useScreenOutputs';

/** The timing that all outputs of a screen send. The members of a group of screens get theirs together. */
export function ScreenTimingSection({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const { interfaces, partners } = useScreenOutputs(screen);
  // The state of the devices may stand in the way of a change.
  useDeviceStoresByKey(screen.snList, DeviceStoreKey.baseInfo);
  const [reference] = interfaces;
  if (!reference) {
    return (
      <section>
        <h3 className="group-title">{formatMessage({ id: 'device-attribute-edid' })}</h3>
        <p className="timing-note">{formatMessage({ id: 'screen-timing-no-output' })}</p>
      </section>
    );
  }

  // The shown timing is that of the outputs, since a screen only keeps what was chosen for it last.
  const { presetThumbTiming: thumbTiming, presetTiming: timing, timingSelect } = reference;
  const silent = partners.find(isSilent);
  return (
    <TimingForm
      name={screen.guid}
      stored={{ thumbTiming, timing, select: timingSelect.select }}
      interfaces={[...interfaces, ...partners]}
      isMixed={isOutputTimingMixed(interfaces)}
      note={
        silent && formatMessage({ id: 'device-attribute-error-tips-0' }, { type: getConnectorTypeName(silent.type) })
      }
      obstacle={findTimingObstacle(screen)}
      apply={(choice) => applyScreenTiming(screen, choice)}
    />
  );
}

function findTimingObstacle({ snList }: ScreenRecord): MessageId | undefined {
  const ofDevice = findDeviceObstacle('setting', ...snList);
  return ofDevice ?? (listTakers(snList).every((sn) => readDeviceXml(sn)) ? undefined : 'screen-timing-not-described');
}
