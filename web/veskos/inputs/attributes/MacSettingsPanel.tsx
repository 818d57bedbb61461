import { useMemo } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { SectionRows } from '../../../kit/form/SectionRows';
import { FoldingSection } from '../../../kit/form/SettingSection';
import type { Setting } from '../../../kit/form/setting';
import { useDraft } from '../../../kit/form/useDraft';
import { setCompatibilityMode } from '../../api/endpoints/interfaceTiming';
import { type DeviceInterface, interfaceSetting } from '../../device/settings/interfaceSetting';
import { keepDrafts } from '../../device/settings/keepDrafts';
import { describeDevice, section, whenDescribed } from '../../device/settings/section';
import { DeviceReportTag } from '../../foundation/enums/reportTags';
import { OnOff } from '../../foundation/enums/screen';
import type { MessageId } from '../../foundation/messages/lookup';
import { FeatureInstruction } from '../../foundation/ui/instructions/FeatureInstruction';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import {
  applyMosaic,
  createMosaicSection,
  type MacMosaicChoice,
  MacMosaicPosition,
  NO_GROUP,
  toMosaicChoice,
} from './macMosaic';

export const compatibilitySection = section<DeviceInterface, OnOff>({
  titleId: 'edid-Mac-setting-title',
  setting: interfaceSetting('compatibilityMode', {
    tag: DeviceReportTag.interfaceCompatibilityModeTag,
    pace: 'end',
    send: (entries, device) =>
      setCompatibilityMode(
        entries.map(({ interfaceId, compatibilityMode = OnOff.off }) => ({ interfaceId, compatibilityMode })),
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

const left = keepDrafts<MacMosaicChoice>();

/** Joins the input with another one. Nothing is sent before Apply. */
function MacMosaicForm({ record, obstacle }: MacSettingsPanelProps) {
  const formatText = useFormatMessage();
  const { sn, interfaceId } = record;
  const table = useMemo(() => createMosaicSection({ sn, interfaceId }, obstacle), [sn, interfaceId, obstacle]);
  const stored = toMosaicChoice(record.interfaceMacMosaic);
  const draft = useDraft(stored, `${sn} ${interfaceId}`, {
    apply: (choice) => applyMosaic(record, choice),
    // The half of the picture stays with the group for which it was chosen.
    keepEdits: (_, edited) => edited,
    left,
  });
  const { position, mosaicGroup } = draft.value;
  const lacksGroup = position !== MacMosaicPosition.none && mosaicGroup === NO_GROUP;

  async function apply(): Promise<void> {
    // What could not be joined must not stay as if it were.
    if (!(await draft.apply())) draft.reset();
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
