import { useEmptyText } from '../../device/hooks/useEmptyText';
import { LayerSourceType } from '../../foundation/enums/source';
import type { InterfaceRecord } from '../../foundation/types/interface';
import { useInputSourceStore } from '../../inputs/sources/inputSourceStore';
import { toSourceKey } from '../../inputs/sources/librarySource';
import { SourceTile } from '../sources/SourceTile';

interface InterfaceSourceListProps {
  sn: string;
  /** The inputs that can be chosen. */
  inputs: readonly InterfaceRecord[];
  chosen: readonly (number | undefined)[];
  onChoose(input: InterfaceRecord): void;
}

/** The inputs of a device as the library shows them, to be put into the cells of a merged source. */
export function InterfaceSourceList({ sn, inputs, chosen, onChoose }: InterfaceSourceListProps) {
  const describeEmpty = useEmptyText([sn]);
  const sources = useInputSourceStore(({ inputInterfaceList }) => inputInterfaceList[sn]?.sources) ?? [];
  const offered = sources.flatMap((source) => {
    const input = inputs.find(({ interfaceId }) => interfaceId === source.sourceId);
    return input && source.sourceType === LayerSourceType.input && !source.isShared ? [{ source, input }] : [];
  });
  if (offered.length === 0) return <p className="no-rows">{describeEmpty('input-source-empty')}</p>;
  return (
    <ul className="merged-source-inputs">
      {offered.map(({ source, input }) => (
        <SourceTile
          key={toSourceKey(source)}
          source={source}
          choice={{ isChosen: chosen.includes(input.interfaceId), onToggle: () => onChoose(input) }}
        />
      ))}
    </ul>
  );
}
