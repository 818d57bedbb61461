import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { KitInputNumber } from '../../../kit/controls/numberInput';
import { SelectWithSuffix } from '../../../kit/controls/smallControls';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { DeviceInterface } from '../../device/settings/interfaceSetting';
import type { InterfaceType } from '../../foundation/enums/interface';
import type { MessageId } from '../../foundation/messages/lookup';
import { INTERFACE_TYPE_NAME } from '../../foundation/tables/interfaceTypeNames';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { NAME_MAX_BYTES, TextField } from '../../foundation/ui/TextField';
import { InterfaceDetailPanel } from '../../inputs/attributes/ReceivedSignal';
import {
  buildConnectorTypeOptions,
  type MergedLayoutFeature,
  type MergedSourceSlot,
  uniqueByType,
} from '../../inputs/mergedSources/mergedCells';
import { type MergedSourceDraft, withSize, withType } from '../../inputs/mergedSources/mergedSourceDraft';

interface MergedSourceAttrProps {
  draft: MergedSourceDraft;
  layout: MergedLayoutFeature;
  slot: MergedSourceSlot;
  inputs: readonly InterfaceRecord[];
  /** The input in the active cell. */
  shown: DeviceInterface | undefined;
  /** Why the merged source cannot be saved now. */
  flaw: MessageId | undefined;
  isBusy: boolean;
  isStored: boolean;
  isChanged: boolean;
  onChange(draft: MergedSourceDraft): void;
  onSave(): void;
  onDissolve(): void;
}

/** The name, the type and the size of a merged source, and what the input in the chosen cell receives. */
export function MergedSourceAttr(props: MergedSourceAttrProps) {
  const { draft, layout, slot, inputs, shown, flaw, isBusy, isStored, isChanged, onChange, onSave, onDissolve } = props;
  const formatMessage = useFormatMessage();
  const { minWidth, minHeight, maxWidth, maxHeight } = slot.rect;
  const types = buildConnectorTypeOptions(uniqueByType(inputs), INTERFACE_TYPE_NAME, draft.type);
  const sides = [
    ['width', 'mosaic-merged-source-width', minWidth, maxWidth],
    ['height', 'mosaic-merged-source-height', minHeight, maxHeight],
  ] as const;
  const typeLabel = formatMessage({ id: 'mosaic-merged-source-type' });
  return (
    <>
      <FoldingSection titleId="mosaic-merged-source-setting">
        <TextField
          id="merged-source-name"
          label={formatMessage({ id: 'device-attribute-name' })}
          maxBytes={NAME_MAX_BYTES}
          value={draft.name}
          flaw={flaw === 'common-name-repeat-msg' ? formatMessage({ id: flaw }) : undefined}
          onChange={(name) => onChange({ ...draft, name })}
          onEnter={() => !flaw && !isBusy && onSave()}
        />
        <div className="fenn-field-row" data-kind="select">
          <span className="fenn-field-label">{typeLabel}</span>
          <SelectWithSuffix
            aria-label={typeLabel}
            value={types.value === '' ? undefined : types.value}
            options={types.options}
            onChange={(type) => onChange(withType(draft, type as InterfaceType))}
          />
        </div>
        {sides.map(([side, labelId, min, max]) => (
          <div key={side} className="fenn-field-row">
            <span className="fenn-field-label">{formatMessage({ id: labelId })}</span>
            <KitInputNumber
              aria-label={formatMessage({ id: labelId })}
              value={draft.size[side]}
              min={min}
              max={
                side === 'width'
                  ? Math.floor(layout.MaxWidth / layout.Column)
                  : Math.floor(layout.MaxHeight / layout.Row)
              }
              title={`${min}–${max}`}
              // A field that was only visited changes nothing. Otherwise the other side might give way to it.
              onComplete={(next) =>
                next !== draft.size[side] && onChange(withSize(draft, { [side]: Number(next) }, layout, inputs))
              }
            />
          </div>
        ))}
        <KitButton
          type="primary"
          disabled={!isChanged || flaw !== undefined}
          title={flaw && formatMessage({ id: flaw })}
          loading={isBusy}
          onClick={onSave}
        >
          {formatMessage({ id: 'common-action-save' })}
        </KitButton>
        {isStored && (
          <KitButton danger disabled={isBusy} onClick={onDissolve}>
            {formatMessage({ id: 'mosaic-merged-source-dissolve' })}
          </KitButton>
        )}
      </FoldingSection>
      {shown && <InterfaceDetailPanel key={shown.interfaceId} record={shown} />}
    </>
  );
}
