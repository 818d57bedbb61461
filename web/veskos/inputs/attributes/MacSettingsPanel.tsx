import { useMemo } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { Setting } from '../../../kit/form/setting';
import { type DraftSection, useDraft } from '../../../kit/form/useDraft';
import { toast } from '../../../kit/toast/toast';
import { tellRefusal } from '../../api/changes/tellRefusal';
import { isSuccess } from '../../api/client/serviceReply';
import { postInterfaceMosaic } from '../../api/endpoints/interfaceSources';
import { setCompatibilityMode } from '../../api/endpoints/interfaceTiming';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { describeDevice, section, whenDescribed } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import { formatMessage, type MessageId } from '../../foundation/messages/lookup';
import { readDeviceInterfaceList } from '../../foundation/stores/readDeviceSections';
import { FeatureInstruction } from '../../foundation/ui/instructions/FeatureInstruction';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { nameInputSlot } from '../sources/inputSlotList';
import {
  canJoin,
  isGroupFull,
  listGroupUsers,
  type MacMosaicChoice,
  MacMosaicPosition,
  MOSAIC_GROUP_COUNT,
  NO_GROUP,
  toMosaicChoice,
  toMosaicRequest,
} from './macMosaic';

const compatibilitySection = section<DeviceInterface, OnOff>({
  titleId: 'edid-Mac-setting-title',
  setting: interfaceSetting('compatibilityMode', {
    ...{ tag: DeviceReportTag.interfaceCompatibilityModeTag, pace: 'end' },
    send: (entries, seq, device) =>
      setCompatibilityMode(
        entries.map(({ interfaceId, compatibilityMode = OnOff.off }) => ({ interfaceId, compatibilityMode })),
        seq,
        device,
      ),
  }) as Setting<DeviceInterface, OnOff>,
  feature: whenDescribed,
  fields: [{ kind: 'switch', path: '', labelId: 'edid-Mac-setting-compatibility' }],
});

interface MacSettingsPanelProps {
  record: DeviceInterface;
  /** Why nothing can be changed now. */
  obstacle: MessageId | undefined;
}

/** What an input needs to get along with a Mac as its source. */
export function MacSettingsPanel({ record, obstacle }: MacSettingsPanelProps) {
  const hasMosaic = Boolean(describeDevice(record, 'Features.MacMosaic')?.number('Support'));
  return (
    <FoldingSection titleId="edid-Mac-setting-title" tools={hasMosaic && <FeatureInstruction of="macMosaic" />}>
      <SectionRows section={compatibilitySection} things={[record]} />
      {hasMosaic && <MacMosaicForm record={record} obstacle={obstacle} />}
    </FoldingSection>
  );
}

const POSITIONS = [
  { value: MacMosaicPosition.none, labelId: 'edid-Mac-mosaic-option-none' },
  { value: MacMosaicPosition.left, labelId: 'edid-Mac-mosaic-option-left' },
  { value: MacMosaicPosition.right, labelId: 'edid-Mac-mosaic-option-right' },
] as const satisfies readonly { value: number; labelId: MessageId }[];

function createMosaicSection(
  { sn, interfaceId }: Pick<DeviceInterface, 'sn' | 'interfaceId'>,
  obstacle: MessageId | undefined,
): DraftSection<MacMosaicChoice> {
  const listOthers = (group: number) =>
    listGroupUsers(readDeviceInterfaceList(sn), group).filter((one) => one.interfaceId !== interfaceId);
  const toOption = (group: number) => {
    const users = listGroupUsers(readDeviceInterfaceList(sn), group).map((one) => nameInputSlot(sn, one.interfaceId));
    return { value: group, labelId: [group, users.join('、')].filter(Boolean).join(' · ') };
  };
  return {
    titleId: 'edid-Mac-mosaic',
    fields: [
      {
        ...{ kind: 'select', path: 'position', labelId: 'edid-Mac-mosaic', findObstacle: () => obstacle },
        options: () => POSITIONS,
        complete: (next) => (next.position === MacMosaicPosition.none ? { ...next, mosaicGroup: NO_GROUP } : next),
      },
      {
        ...{ kind: 'select', path: 'mosaicGroup', labelId: 'edid-Mac-mosaic-group' },
        findObstacle: ({ position }) =>
          obstacle ?? (position === MacMosaicPosition.none ? 'edid-Mac-mosaic-tips' : undefined),
        options: () => [
          { value: NO_GROUP, labelId: 'edid-Mac-mosaic-option-none' },
          ...Array.from({ length: MOSAIC_GROUP_COUNT }, (_, at) => toOption(at + 1)),
        ],
        complete(next, { value: before }) {
          if (next.mosaicGroup === NO_GROUP) return { ...next, position: MacMosaicPosition.none };
          const others = listOthers(next.mosaicGroup);
          if (!isGroupFull(others)) return next;
          tellGroupFull(sn, next.mosaicGroup, others);
          return before;
        },
      },
    ],
  };
}

function tellGroupFull(sn: string, group: number, others: readonly { interfaceId: number }[]): void {
  const [inputNameA = '', inputNameB = ''] = others.map(({ interfaceId }) => nameInputSlot(sn, interfaceId));
  toast.error(formatMessage({ id: 'mac-mosaic-fail' }, { mosaicValue: group, inputNameA, inputNameB }));
}

/** Joins the input with another one. Nothing is sent before Apply. */
function MacMosaicForm({ record, obstacle }: MacSettingsPanelProps) {
  const formatText = useFormatMessage();
  const { sn, interfaceId } = record;
  const table = useMemo(() => createMosaicSection({ sn, interfaceId }, obstacle), [sn, interfaceId, obstacle]);
  const stored = toMosaicChoice(record.interfaceMacMosaic);
  const draft = useDraft(stored, `${sn} ${interfaceId}`, { apply: (choice) => applyMosaic(record, choice) });
  const { position, mosaicGroup } = draft.value;
  const lacksGroup = position !== MacMosaicPosition.none && mosaicGroup === NO_GROUP;

  async function apply(): Promise<void> {
    // What could not be joined must not stay as if it were.
    if (!(await draft.apply())) void draft.setting.set(draft.things, () => stored);
  }

  return (
    <>
      <SectionRows section={draft.toSection(table)} things={draft.things} />
      <KitButton
        type="primary"
        data-mac="apply"
        disabled={lacksGroup || obstacle !== undefined}
        title={lacksGroup ? formatText({ id: 'edid-Mac-mosaic-tips-two' }) : obstacle && formatText({ id: obstacle })}
        loading={draft.isApplying}
        onClick={() => void apply()}
      >
        {formatText({ id: 'common-action-apply' })}
      </KitButton>
    </>
  );
}

async function applyMosaic(record: DeviceInterface, choice: MacMosaicChoice): Promise<boolean> {
  const { sn, interfaceId } = record;
  const others = listGroupUsers(readDeviceInterfaceList(sn), choice.mosaicGroup).filter(
    (one) => one.interfaceId !== interfaceId,
  );
  // Someone else may have taken the last place since the group was chosen.
  if (isGroupFull(others)) {
    tellGroupFull(sn, choice.mosaicGroup, others);
    return false;
  }
  const misfit = others.find((other) => !canJoin(record, other));
  if (misfit) {
    toast.error(formatMessage({ id: 'mac-mosaic-apply-fail' }, { inputName: nameInputSlot(sn, misfit.interfaceId) }));
    return false;
  }
  const reply = await postInterfaceMosaic(toMosaicRequest(record, choice) as never, { sn });
  if (!isSuccess(reply)) tellRefusal(sn, reply);
  return isSuccess(reply);
}
