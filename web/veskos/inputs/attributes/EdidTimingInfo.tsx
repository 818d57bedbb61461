import { FoldingSection } from '../../../kit/form/SettingSection';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { formatHertz } from '../../foundation/utils/formatTiming';
import { type EdidAdvanceTiming, toEdidAdvanceTiming } from './receivedTiming';
import './inputAttributes.css';

/** The timing that the EDID of an input asks for, whether or not a source keeps to it. */
export const EdidInfoPanel = ({ title, record }: { title: MessageId; record: DeviceInterface }) => (
  <FoldingSection titleId={title}>
    <EdidTimingInfo timing={toEdidAdvanceTiming({ actualTiming: record.presetTiming })} />
  </FoldingSection>
);

/** These names are the same in every language. */
const TIMING_ROWS = (['H', 'V'] as const).map(
  (axis) =>
    [
      [`${axis} Total`, `${axis}Total`],
      [`${axis} Active`, `${axis}Active`],
      [`${axis} Front  Porch`, `${axis}FrontPorch`],
      [`${axis} Sync `, `${axis}SyncWidth`],
      [`${axis} Polarity`, `${axis}SyncPolarity`],
    ] as const,
);

/** A timing, number by number. */
export function EdidTimingInfo({ timing }: { timing: EdidAdvanceTiming }) {
  const formatMessage = useFormatMessage();
  return (
    <div className="edid-timing-info">
      {TIMING_ROWS.map((row) => (
        <dl key={row[0][0]}>
          {row.map(([label, field]) => (
            <div key={field}>
              <dt>{label}</dt>
              <dd>{field.endsWith('Polarity') ? (timing[field] === 1 ? '+' : '-') : timing[field]}</dd>
            </div>
          ))}
        </dl>
      ))}
      <dl className="input-facts">
        <dt>{formatMessage({ id: 'device-attribute-hz' })}</dt>
        <dd>{formatHertz(timing.RefreshRate)}</dd>
      </dl>
    </div>
  );
}
