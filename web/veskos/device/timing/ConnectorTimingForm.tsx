import { useMemo } from 'react';
import { hasPart } from '../../../common/isEqual';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { putInterfacePresetThumbTiming, putInterfacePresetTiming } from '../../api/endpoints/interfaceTiming';
import { TimingSelect } from '../../foundation/enums/timing';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { confirmInterface } from '../connectors/confirmInterface';
import type { DeviceInterface } from '../settings/interfaceSetting';
import { TimingForm } from './TimingForm';
import type { TimingChoice } from './timingChoice';

interface ConnectorTimingFormProps {
  record: DeviceInterface;
  /** The names of the connectors that get the same timing. */
  others: string;
  /** Another note about the timing for the operator. */
  note?: string;
  obstacle?: MessageId;
  /** Asks the operator before the timing is sent. */
  confirm?(): Promise<boolean>;
}

/** The form for the timing of a single connector: what an input asks of its source, or what an output sends. */
export function ConnectorTimingForm({ record, others, note, obstacle, confirm }: ConnectorTimingFormProps) {
  const { sn, interfaceId, presetTiming: timing, presetThumbTiming: thumbTiming, timingSelect } = record;
  const formatText = useFormatMessage();
  const interfaces = useMemo(() => [record], [record]);
  return (
    <TimingForm
      name={`${sn} ${interfaceId}`}
      stored={{ timing, thumbTiming, select: timingSelect.select }}
      interfaces={interfaces}
      note={note ?? (others && formatText({ id: 'edid-shared-timing' }, { names: others }))}
      obstacle={obstacle}
      apply={async (choice) => (!confirm || (await confirm())) && applyTiming(record, choice)}
    />
  );
}

/** Sends the timing to the connector's device. Answers whether the device has taken it. */
export async function applyTiming({ sn, interfaceId }: DeviceInterface, choice: TimingChoice): Promise<boolean> {
  const { select, thumbTiming } = choice;
  const { hBlank: _, ...presetTiming } = choice.timing;
  const isFull = select === TimingSelect.presetTiming;
  const request = isFull
    ? putInterfacePresetTiming([{ interfaceId, presetTiming }], { sn })
    : putInterfacePresetThumbTiming([{ interfaceId, presetThumbTiming: { ...thumbTiming, timingSelect: select } }], {
        sn,
      });
  // An imported EDID can have the same timing, so the record also has to say that this one was chosen.
  const failure = await confirmInterface(
    { sn, id: interfaceId },
    request,
    (record) =>
      record.timingSelect.select === select &&
      (isFull ? hasPart(record.presetTiming, presetTiming) : hasPart(record.presetThumbTiming, thumbTiming)),
  );
  if (failure) tellRefusal(sn, failure);
  else toast.success(formatMessage({ id: 'success-msg1' }));
  return !failure;
}
