import { X } from 'lucide-react';
import { LayerSourceType } from '../../foundation/enums/source';
import { colon } from '../../foundation/messages/colon';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SourcePicture } from '../../inputs/live/SourcePicture';
import type { MergedSourceSlot } from '../../inputs/mergedSources/mergedCells';
import type { MergedSourceDraft } from '../../inputs/mergedSources/mergedSourceDraft';

interface MergedSourceContentProps {
  sn: string;
  draft: MergedSourceDraft;
  slot: MergedSourceSlot;
  inputs: readonly InterfaceRecord[];
  onActivate(cell: number): void;
  onClear(cell: number): void;
}

/** The merged picture, with the inputs in their cells. */
export function MergedSourceContent({ sn, draft, slot, inputs, onActivate, onClear }: MergedSourceContentProps) {
  const formatMessage = useFormatMessage();
  const { row, col } = slot.point;
  const { width, height } = draft.size;
  return (
    <ol
      className="merged-source-cells"
      style={{ gridTemplate: `repeat(${row}, 1fr) / repeat(${col}, 1fr)`, aspectRatio: (width * col) / (height * row) }}
    >
      {draft.cells.map((id, at) => {
        const input = inputs.find(({ interfaceId }) => interfaceId === id);
        const name = input?.general.name || input?.auxiliaryInfo.alias;
        return (
          <li key={at} data-cell={at}>
            <button type="button" aria-pressed={draft.active === at} onClick={() => onActivate(at)}>
              {id !== undefined && <SourcePicture sn={sn} sourceId={id} sourceType={LayerSourceType.input} />}
              <strong>{name ?? at + 1}</strong>
            </button>
            {id !== undefined && (
              <IconButton
                icon={X}
                size="small"
                label={`${formatMessage({ id: 'common-delete' })}${colon()}${name}`}
                onClick={() => onClear(at)}
              />
            )}
          </li>
        );
      })}
    </ol>
  );
}
