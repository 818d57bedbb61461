import type { ComponentProps } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { useShallow } from 'zustand/react/shallow';
import { ownedBy } from '../../api/stores/owners';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { isSameSource } from '../../device/sources/layerSource';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { createAtom } from '../../foundation/stores/atom';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { useInputSourceStore } from '../../inputs/sources/inputSourceStore';
import { matchesSearch } from '../../inputs/sources/librarySource';
import { DeviceSection } from './DeviceSection';
import { GroupChooser } from './GroupChooser';
import { NoSourceTip } from './NoSourceTip';
import { useSourceFold } from './useSourceFold';

export interface SourceListProps {
  snList: readonly string[];
  search: string;
}

/** The chosen group of each device, by serial number. It stays while other tabs or pages are open. */
const sourceGroupsAtom = ownedBy('device', createAtom<Record<string, number | undefined>>('source-groups', {}));

/**
 * The inputs of the devices, which the operator can narrow to groups. A search looks through all of a device, whatever
 * is folded or chosen.
 */
export function InputSourceWithGroup({ snList, search }: SourceListProps) {
  const describeEmpty = useEmptyText(snList);
  const devices = useInputSourceStore(
    useShallow(({ inputInterfaceList }) => snList.map((sn) => inputInterfaceList[sn])),
  );
  const groupIds = useAtomValue(sourceGroupsAtom);

  const sections = snList.flatMap((sn, at) => {
    const { sources: all = [], groups = [] } = devices[at] ?? {};
    const group = search ? undefined : groups.find(({ groupId }) => groupId === groupIds[sn]);
    const sources = group
      ? all.filter((source) => group.sourceList.some((member) => isSameSource(member, source)))
      : all.filter((source) => matchesSearch(source, search));
    return search && sources.length === 0 ? [] : { sn, sources, groups, group };
  });

  if (snList.length === 0) return <NoSourceTip sourceText={LayerSourceTabLabel.Input} />;
  if (sections.length === 0) {
    return <NoSelectionView icon="deviceList-search" message={describeEmpty('search-data-empty')} />;
  }
  return (
    <Virtuoso
      data={sections}
      tabIndex={-1}
      // The others come once the list knows its height, a frame later.
      initialItemCount={1}
      // Devices beyond the view are drawn too, so that the Tab key reaches the next one.
      increaseViewportBy={200}
      computeItemKey={(_, { sn }) => sn}
      itemContent={(_, { sn, sources, groups, group }) => (
        <InputSection
          sn={sn}
          sources={sources}
          tools={
            !search && (
              <GroupChooser
                sn={sn}
                groups={groups}
                chosen={group}
                onChoose={(groupId) => sourceGroupsAtom.set({ ...groupIds, [sn]: groupId })}
              />
            )
          }
        />
      )}
    />
  );
}

function InputSection(section: Omit<ComponentProps<typeof DeviceSection>, 'isOpen' | 'onToggle'>) {
  const [isOpen, toggle] = useSourceFold(`sources ${section.sn}`);
  return <DeviceSection {...section} isOpen={isOpen} onToggle={toggle} />;
}
