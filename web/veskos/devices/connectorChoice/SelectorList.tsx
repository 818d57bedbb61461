import { changeGroup, type InterfaceSelectorGroup, type InterfaceSelectorItem, withinLimit } from './connectorGroups';
import { SelectorItem } from './SelectorItem';

interface SelectorListProps {
  groups: InterfaceSelectorGroup[];
  onChange(groups: InterfaceSelectorGroup[]): void;
  obstacle?: string;
  /** The way in which the groups are shown. A list shows the first group alone. */
  layout?: 'list' | 'group';
  hidesGroupNames?: boolean;
  /** The number of connectors that can be de-interlaced together. */
  maxInterlaced: number;
  /** The ids of the connectors that the programme shows. */
  onAir: ReadonlySet<number>;
}

/** The connectors of a card, each group with the number of connectors that it allows. */
export function SelectorList(props: SelectorListProps) {
  const { groups, onChange, obstacle, layout = 'list', hidesGroupNames = false, maxInterlaced, onAir } = props;
  const shown = layout === 'list' ? groups.slice(0, 1) : groups;

  const change = (group: InterfaceSelectorGroup, item: InterfaceSelectorItem) =>
    onChange(groups.map((one) => (one === group ? changeGroup(group, withinLimit(groups, item, maxInterlaced)) : one)));

  return shown.map((group) => {
    const isSingleChoice = group.selectNum === 1;
    return (
      <div key={group.groupIndex} className="selector-group">
        {layout === 'group' && !hidesGroupNames && <h4>{group.groupName}</h4>}
        <ul aria-label={group.groupName || undefined}>
          {group.selectorList.map((item) => (
            <SelectorItem
              key={item.interfaceId}
              item={item}
              obstacle={obstacle}
              isSingleChoice={isSingleChoice}
              outputNumber={group.outputNumber}
              isOnAir={onAir.has(item.interfaceId)}
              onChange={(changed) => change(group, changed)}
            />
          ))}
        </ul>
      </div>
    );
  });
}
