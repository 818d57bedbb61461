import { Alert } from 'antd';
import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { useDraft } from '../../../kit/form/useDraft';
import { ActionDialog } from '../../api/changes/ActionDialog';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import {
  countMissing,
  getSelectorSaveState,
  type InterfaceSelectorGroup,
  isChoiceChanged,
  keepChoice,
  listItems,
  listLeaving,
  restoreInterlaced,
} from './connectorGroups';
import { SelectorList } from './SelectorList';

interface ConnectorChoiceSectionProps {
  /** The name of the card, which begins with the serial number of its device. */
  name: string;
  /** The groups of connectors as the device has them now. */
  reported: InterfaceSelectorGroup[];
  /** Whether the connectors come in a plain list, without the names and the rules of groups. */
  isPlain: boolean;
  /** The number of connectors that can be de-interlaced together. */
  maxInterlaced: number;
  hidesGroupNames: boolean;
  onAir: ReadonlySet<number>;
  /** Names those of these connectors that the audience sees now, also on devices with which they are shared. */
  nameOnAir(interfaceIds: readonly number[]): string;
  obstacle?: string;
  /** Sends the choice. True when the device has taken it. */
  apply(groups: InterfaceSelectorGroup[]): Promise<boolean>;
}

const left = keepDrafts<InterfaceSelectorGroup[]>();

/** The section that chooses which connectors of a card work. Nothing changes on the device before Apply. */
export function ConnectorChoiceSection(props: ConnectorChoiceSectionProps) {
  const { name, reported, isPlain, maxInterlaced, hidesGroupNames, onAir, nameOnAir, obstacle, apply } = props;
  const formatMessage = useFormatMessage();
  /** The names of connectors on air whose picture would go. */
  const [lostNames, askAbout] = useState('');
  // A refused choice stays on screen, and can be applied once more.
  const draft = useDraft(reported, name, { apply, keepEdits: keepChoice, left });
  const { value: groups, isApplying } = draft;
  const missing = countMissing(groups);
  const items = listItems(groups);

  const isIdle = isPlain
    ? getSelectorSaveState({
        items,
        initialItems: listItems(reported),
        requiredSelectedCount: Math.min(groups[0]?.selectNum ?? 0, items.length),
        interlaceLimit: { max: maxInterlaced },
      }).disabled
    : missing > 0 || !isChoiceChanged(groups, reported);

  function askOrApply(): void {
    const names = nameOnAir(listLeaving(groups, reported).map(({ interfaceId }) => interfaceId));
    if (names) askAbout(names);
    else void draft.apply();
  }

  const countText = (id: 'device-attribute-selected' | 'device-attribute-you-need-select-again', count: number) =>
    `${formatMessage({ id })}${count}${formatMessage({ id: 'device-attribute-interfaces' })}`.trimEnd();
  const chosen = items.filter(({ isChecked }) => isChecked).length;
  return (
    <FoldingSection titleId="device-input-subcard-interface-select">
      {missing > 0 && (
        <p className="selector-hint" role="status">
          {countText('device-attribute-selected', chosen)}
          {', '}
          {countText('device-attribute-you-need-select-again', missing)}
        </p>
      )}
      <SelectorList
        groups={groups}
        maxInterlaced={maxInterlaced}
        hidesGroupNames={hidesGroupNames}
        onAir={onAir}
        obstacle={isApplying ? '' : obstacle}
        layout={groups.length > 1 ? 'group' : 'list'}
        onChange={(edited) =>
          draft.setting.set(draft.things, (shown) => restoreInterlaced(edited, shown, reported, maxInterlaced))
        }
      />
      <KitButton
        type={isIdle ? 'default' : 'primary'}
        title={obstacle}
        disabled={isIdle || obstacle !== undefined}
        loading={isApplying}
        onClick={askOrApply}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
      {lostNames && (
        <ActionDialog
          titleId="device-input-subcard-interface-select"
          okId="common-action-apply"
          isDangerous
          obstacle={obstacle}
          act={() => draft.apply().then(() => undefined)}
          onClose={() => askAbout('')}
        >
          <Alert type="error" showIcon title={formatMessage({ id: 'device-connector-on-air' }, { names: lostNames })} />
        </ActionDialog>
      )}
    </FoldingSection>
  );
}
