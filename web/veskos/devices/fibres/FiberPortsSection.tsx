import { useMemo } from 'react';
import { StateMark, type Tone } from '../../../kit/controls/smallControls';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { ModelId } from '../../foundation/enums/device';
import { FiberState } from '../../foundation/enums/ports';
import type { MessageId } from '../../foundation/messages/lookup';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import type { SubcardRecord } from '../../foundation/types/device';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ScreensAtStake } from '../settings/ScreensAtStake';
import { type FiberPortConf, useFiberPortConfigs } from './fiberPorts';
import { fiberLoopSection, fiberModeSection, type SettableFiberPort, switchingFibersAtom } from './fiberSettings';
import '../../inputs/streams/streams.css';

const STATES: Readonly<Record<FiberState, { tone: Tone; textId: MessageId }>> = {
  [FiberState.idle]: { tone: 'quiet', textId: 'fiber-port-state-idle' },
  [FiberState.in]: { tone: 'good', textId: 'fiber-port-state-in' },
  [FiberState.send]: { tone: 'good', textId: 'fiber-port-state-send' },
  [FiberState.mix]: { tone: 'error', textId: 'fiber-port-state-mix' },
};

interface FiberPortsSectionProps {
  sn: string;
  card: Pick<SubcardRecord, 'slotId' | 'modelId'>;
}

/** The section that says how the fibre ports of a card are used. Draws nothing for a card without such ports. */
export function FiberPortsSection({ sn, card: { slotId, modelId } }: FiberPortsSectionProps) {
  const formatMessage = useFormatMessage();
  const device = useDeviceSection(sn, DeviceStoreKey.baseInfo);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const isSwitching = useAtomValue(switchingFibersAtom).includes(sn);
  const { fiberConfs, fiberMixed } = useFiberPortConfigs(device, description, slotId, modelId);
  if (fiberConfs.length === 0) return null;
  const mixedId = modelId === ModelId.Yorv3 ? 'device-fiber-mixed-Yorv3' : 'device-fiber-mixed-Yorv2';
  return (
    <FoldingSection titleId="device-fiber-setting">
      {fiberMixed && (
        <p className="timing-error" role="alert">
          {formatMessage({ id: mixedId })}
        </p>
      )}
      {/* A change of mode interrupts what the ports send. */}
      {fiberConfs.some(({ supportWorkMode }) => supportWorkMode) && (
        <ScreensAtStake snList={[sn]} messageId="vpu-on-air" />
      )}
      {isSwitching && <p role="status">{formatMessage({ id: 'led-screen-tip-fiber-mode-setting' })}</p>}
      {fiberConfs.map((port, index) => (
        <FiberPortFields key={port.position} sn={sn} name={`OPT ${index + 1}`} port={port} />
      ))}
    </FoldingSection>
  );
}

function FiberPortFields({ sn, name, port }: { sn: string; name: string; port: FiberPortConf }) {
  const formatMessage = useFormatMessage();
  const things = useMemo(() => toSettable(sn, port), [sn, port]);
  const state = port.state === undefined ? undefined : STATES[port.state];
  return (
    <fieldset className="stream-form" data-fiber={port.fiberId}>
      <legend>{name}</legend>
      <StateMark tone={state?.tone ?? 'quiet'}>
        {formatMessage({ id: state?.textId ?? 'device-state-unknown' })}
      </StateMark>
      <SectionRows section={fiberLoopSection} things={things} />
      <SectionRows section={fiberModeSection} things={things} />
    </fieldset>
  );
}

/** Gives the ports that can be set. One that the device has not told of cannot. */
const toSettable = (sn: string, { fiberId, values, ...port }: FiberPortConf): SettableFiberPort[] =>
  fiberId === undefined || !values ? [] : [{ ...port, ...values, sn, fiberPortId: fiberId }];
