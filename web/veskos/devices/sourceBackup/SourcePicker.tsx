import { useState } from 'react';
import { KitIcon } from '../../../kit/controls/iconFont';
import { MixedSelect } from '../../../kit/controls/smallControls';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SourceLabel } from './SourceLabel';
import type { SourceChoice } from './sourceChoices';

export interface SourcePickerProps {
  label: string;
  /** The source that is chosen now. */
  current: SourceChoice | undefined;
  listChoices(): SourceChoice[];
  /** Whether the picker says that only sources of one capacity are offered. */
  hasCapacityTip: boolean;
  obstacle: string | undefined;
  onChoose(choice: SourceChoice): void;
}

const flatten = (choices: readonly SourceChoice[]): SourceChoice[] => choices.flatMap((one) => [one, ...one.crops]);

/** The choice of one side of a backup pair, from the inputs and the crops below them. */
export function SourcePicker(props: SourcePickerProps) {
  const { label, current, listChoices, hasCapacityTip, obstacle, onChoose } = props;
  const formatMessage = useFormatMessage();
  const [isOpen, setOpen] = useState(false);
  const choices = isOpen ? listChoices() : [];
  const offered = current && !flatten(choices).some(({ key }) => key === current.key) ? [current, ...choices] : choices;

  const toNode = ({ key, source: { name }, state, isLinked, isTaken, crops }: SourceChoice): object => ({
    value: key,
    label: <SourceLabel name={name} state={state} isLinked={isLinked} />,
    title: (
      <span className="source-choice">
        <SourceLabel name={name} state={state} isLinked={isLinked} />
        {key === current?.key && <KitIcon type="icon-check-line" />}
      </span>
    ),
    disabled: isTaken,
    children: crops.map(toNode),
  });
  return (
    <MixedSelect<string | null>
      aria-label={label}
      placeholder={label}
      // Without any value, the field would go on showing a choice that was not carried out.
      value={current?.key ?? null}
      treeData={offered.map(toNode)}
      treeNodeLabelProp="label"
      treeExpandedKeys={offered.map(({ key }) => key)}
      popupMatchSelectWidth={240}
      title={obstacle}
      disabled={obstacle !== undefined}
      open={isOpen}
      onOpenChange={setOpen}
      popupRender={(tree) => (
        <>
          {hasCapacityTip && <p className="capacity-tip">{formatMessage({ id: 'input-backup-capacity-tips' })}</p>}
          {tree}
        </>
      )}
      onChange={(key) => {
        const choice = flatten(offered).find((one) => one.key === key);
        if (choice && key !== current?.key) onChoose(choice);
      }}
    />
  );
}
