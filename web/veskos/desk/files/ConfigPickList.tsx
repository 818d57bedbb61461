/*
 * Draws one card for each entry and passes every press back with the id of its entry. It keeps no
 * state, so the mark follows `selectedId` alone.
 */
import type { ConfigUseState } from '../../foundation/enums/deskConfig';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ConfigCard } from './ConfigCard';

interface ConfigPickListProps {
  list: readonly { configID: number; isDefault: boolean; state: ConfigUseState }[];
  selectedId: number | undefined;
  onConfigSelect(configID: number): void;
  onConfig(configID: number): void;
  onApply(configID: number): void;
}

/**
 * A list whose entries have no names of their own, such as the habits of a configuration. Each is named by its place.
 */
export function ConfigPickList({ list, selectedId, onConfigSelect, onConfig, onApply }: ConfigPickListProps) {
  const formatMessage = useFormatMessage();
  return (
    <ul className="config-cards">
      {list.map((entry, index) => {
        // The index starts at 0 and counts the default entry too. In a list of the default, A and
        // B, B gets index 2, and index 1 once A is gone. Only `configID` identifies an entry.
        const { configID, isDefault } = entry;
        return (
          <ConfigCard
            key={configID}
            entry={entry}
            name={formatMessage({ id: isDefault ? 'default-config' : 'config-self-custom' }, { index })}
            isSelected={configID === selectedId}
            onPress={() => onConfigSelect(configID)}
            onEdit={() => onConfig(configID)}
            onApply={() => onApply(configID)}
          />
        );
      })}
    </ul>
  );
}
