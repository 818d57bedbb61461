import { useState } from 'react';
import { KitButton } from '../../../kit/controls/buttonAndCollapse';
import { FoldingSection } from '../../../kit/form/SettingSection';
import { toast } from '../../../kit/toast/toast';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { applyInterlaced } from './cardCommands';
import type { InterfaceSelectorItem } from './connectorGroups';
import { buildInterlaceItems, changeInterlaced, getConnectorSignature } from './interlaceChoice';
import { SelectorItem } from './SelectorItem';

interface PanelProps {
  sn: string;
  /** All connectors of the card. */
  connectors: readonly InterfaceRecord[];
  maxInterlaced: number;
  onAir: ReadonlySet<number>;
  obstacle: string | undefined;
}

interface Edit {
  items: InterfaceSelectorItem[];
  /** The signature of the connectors on which the edit was made. */
  signature: string;
  /** The connectors as they were when the device took the edit. From the next report on, only what that says counts. */
  appliedOn?: readonly InterfaceRecord[];
}

/**
 * The section that chooses the inputs out of whose signal the device takes the interlacing. Nothing is sent before
 * Apply.
 */
export function StInterlacedDistributionPanel({ sn, connectors, maxInterlaced, onAir, obstacle }: PanelProps) {
  const formatMessage = useFormatMessage();
  const [made, setEdit] = useState<Edit>();
  const [isApplying, setApplying] = useState(false);
  const signature = getConnectorSignature(connectors);
  const isOutdated = made?.signature !== signature || (made.appliedOn ?? connectors) !== connectors;
  const edit = isOutdated ? undefined : made;
  const items = edit?.items ?? buildInterlaceItems(connectors, maxInterlaced);
  const isIdle = !edit || edit.appliedOn !== undefined;

  async function apply(applied: Edit): Promise<void> {
    setApplying(true);
    try {
      // A refused choice stays on screen, and can be applied once more.
      if (!(await applyInterlaced(sn, items))) return;
      toast.success(formatMessage({ id: 'success-msg1' }));
      setEdit((newest) => (newest === applied ? { ...applied, appliedOn: connectors } : newest));
    } finally {
      setApplying(false);
    }
  }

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
                setEdit({
                  items: changeInterlaced(items, changed, maxInterlaced, connectors),
                  signature,
                })
              }
            />
          ))}
        </ul>
      </div>
      <KitButton
        type={isIdle ? 'default' : 'primary'}
        title={obstacle}
        disabled={isIdle || obstacle !== undefined}
        loading={isApplying}
        onClick={() => edit && void apply(edit)}
      >
        {formatMessage({ id: 'common-action-apply' })}
      </KitButton>
    </FoldingSection>
  );
}
