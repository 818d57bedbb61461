import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { useDraft } from '../../../kit/form/useDraft';
import { toast } from '../../../kit/toast/toast';
import { keepDrafts } from '../../device/settings/keepDrafts';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { applyInterlaced } from './cardCommands';
import type { InterfaceSelectorItem } from './connectorGroups';
import { buildInterlaceItems, changeInterlaced, keepInterlaced } from './interlaceChoice';
import { SelectorItem } from './SelectorItem';

interface PanelProps {
  /** The name of the card, which begins with the serial number of its device. */
  name: string;
  sn: string;
  /** All connectors of the card. */
  connectors: readonly InterfaceRecord[];
  maxInterlaced: number;
  onAir: ReadonlySet<number>;
  obstacle: string | undefined;
}

const left = keepDrafts<InterfaceSelectorItem[]>();

/**
 * The section that chooses the inputs out of whose signal the device takes the interlacing. Nothing is sent before
 * Apply.
 */
export function StInterlacedDistributionPanel({ name, sn, connectors, maxInterlaced, onAir, obstacle }: PanelProps) {
  const formatMessage = useFormatMessage();
  const draft = useDraft(buildInterlaceItems(connectors, maxInterlaced), name, {
    // A refused choice stays on screen, and can be applied once more.
    async apply(chosen) {
      const isDone = await applyInterlaced(sn, chosen);
      if (isDone) toast.success(formatMessage({ id: 'success-msg1' }));
      return isDone;
    },
    keepEdits: keepInterlaced,
    left,
  });
  const { value: items, isChanged, isApplying } = draft;

  if (items.length === 0) return null;
  return (
    <FoldingSection titleId="st2110-input-interlaced">
      <div className="selector-group">
        <ul>
          {items.map((item) => (
            <SelectorItem
              key={item.interfaceId}
              item={item}
              isStLook
              isOnAir={onAir.has(item.interfaceId)}
              obstacle={isApplying ? '' : obstacle}
              onChange={(changed) =>
                draft.setting.set(draft.things, (shown) => changeInterlaced(shown, changed, maxInterlaced, connectors))
              }
            />
          ))}
        </ul>
      </div>
      <KitButton
        type={isChanged ? 'primary' : 'default'}
        title={obstacle}
        disabled={!isChanged || obstacle !== undefined}
        loading={isApplying}
        onClick={() => void draft.apply()}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </FoldingSection>
  );
}
