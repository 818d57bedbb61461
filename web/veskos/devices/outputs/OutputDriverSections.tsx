import { useEffect, useMemo } from 'react';
import { SectionRows } from '../../../kit/form/SectionRows';
import { SettingSection } from '../../../kit/form/SettingSection';
import { FACTORY_DP, FACTORY_HDMI, findDriverFamily } from '../../device/connectors/outputDriver';
import { retryUntilDone } from '../../device/core/Retry';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import { HdmiOutputMode } from '../../foundation/enums/ports';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { SettingNotes } from '../../foundation/ui/SettingNotes';
import { useOptSwitch } from '../attributes/optSwitch';
import {
  dpDriverSection,
  hdmiDriverSection,
  hdmiModeSection,
  loadDriverDetail,
  withDriverDetail,
} from './outputDrivers';

interface OfOutput {
  record: DeviceInterface;
}

/**
 * The section that says how an output drives its cable. Draws nothing for an output whose card does not let it be set.
 */
export function OutputDriverSection({ record }: OfOutput) {
  useDeviceSection(record.sn, DeviceStoreKey.xml);
  const family = findDriverFamily(record);
  if (family === 'hdmi') return <HdmiDriverWithApi record={record} />;
  return family === 'dp' && <DpDriverWithApi record={record} />;
}

/** Gives the output with its drivers as they are now, which its own record may not tell. */
function useOutputDriverConfig(record: DeviceInterface): DeviceInterface {
  const { sn, interfaceId } = record;
  const detail = useDeviceValue(sn, DeviceStoreKey.interfaceDriverDetails, (all) => all?.[interfaceId]);
  useEffect(() => retryUntilDone(() => loadDriverDetail(record)), [sn, interfaceId]);
  return useMemo(() => withDriverDetail(record, detail), [record, detail]);
}

/** The section for the signal of an HDMI output. Its driver can do harm, so only developers see that. */
function HdmiDriverWithApi({ record }: OfOutput) {
  const { isDeveloperMode } = useOptSwitch();
  const output = useOutputDriverConfig(record);
  if (!output.hdmiOutputDriver) return null;

  async function reset(): Promise<void> {
    // The second change waits for the first. Both are drawn in the same record, so a refusal of the first could not be
    // taken back while the second is drawn.
    const isReset = await hdmiModeSection.setting.set([output], (old) => ({ ...old, outputMode: HdmiOutputMode.AUTO }));
    if (!isReset || !isDeveloperMode) return;
    await hdmiDriverSection.setting.set([output], ({ outputMode }) => ({
      ...FACTORY_HDMI,
      outputMode,
    }));
  }

  return (
    <SettingSection
      section={hdmiModeSection}
      things={[output]}
      above={<SettingNotes headingId="output.driver.hdmi.title" ids={['output.driver.hdmi.tips.1']} />}
      onReset={() => void reset()}
    >
      {isDeveloperMode && (
        <>
          <SettingNotes
            headingId="output.driver.hdmi.driver.subtitle"
            ids={['output.driver.hdmi.driver.enhanced', 'output.driver.hdmi.driver.advanced']}
          />
          <SectionRows section={hdmiDriverSection} things={[output]} />
        </>
      )}
    </SettingSection>
  );
}

/** The section that says how strongly a DP output drives its cable. */
function DpDriverWithApi({ record }: OfOutput) {
  const output = useOutputDriverConfig(record);
  if (!output.dpOutputDriver) return null;
  return (
    <SettingSection
      section={dpDriverSection}
      things={[output]}
      above={
        <SettingNotes
          headingId="output.driver.dp.title"
          ids={['output.driver.dp.tips.1', 'output.driver.dp.tips.2', 'output.driver.dp.tips.3']}
        />
      }
      onReset={() => void dpDriverSection.setting.set([output], () => FACTORY_DP)}
    />
  );
}
