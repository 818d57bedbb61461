import { useState } from 'react';
import { Virtuoso } from 'react-virtuoso';
import { isSameSource } from '../../device/sources/layerSource';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { NoSourceTip } from '../../foundation/ui/NoSourceTip';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useInputSourceStore } from '../../inputs/sources/inputSourceStore';
import { matchesSearch } from '../../inputs/sources/librarySource';
import { DeviceSection } from './DeviceSection';
import { GroupChooser } from './GroupChooser';

/** How the operator has set the section of one device. */
interface SectionView {
  isFolded?: boolean;
  groupId?: number;
}

export interface SourceListProps {
  snList: readonly string[];
  search: string;
}

/** A search looks through all of a device, whatever is folded or chosen. */
export function InputSourceWithGroup({ snList, search }: SourceListProps) {
  const formatMessage = useFormatMessage();
  const devices = useInputSourceStore(({ inputInterfaceList }) => inputInterfaceList);
  const [views, setViews] = useState<Record<string, SectionView | undefined>>({});
  const changeView = (sn: string, change: SectionView) => setViews({ ...views, [sn]: { ...views[sn], ...change } });

  const sections = snList.flatMap((sn) => {
    const { sources: all = [], groups = [] } = devices[sn] ?? {};
    const view = search ? undefined : views[sn];
    const group = groups.find(({ groupId }) => groupId === view?.groupId);
    const sources = group
      ? all.filter((source) => group.sourceList.some((member) => isSameSource(member, source)))
      : all.filter((source) => matchesSearch(source, search));
    return search && sources.length === 0 ? [] : { sn, sources, groups, group, isOpen: !view?.isFolded };
  });

  if (snList.length === 0) return <NoSourceTip sourceText={LayerSourceTabLabel.Input} />;
  if (sections.length === 0) {
    return <NoSelectionView icon="deviceList-search" message={formatMessage({ id: 'search-data-empty' })} />;
  }
  return (
    <Virtuoso
      data={sections}
      tabIndex={-1}
      // The next device has to be there for the Tab key to reach it.
      increaseViewportBy={200}
      computeItemKey={(_, { sn }) => sn}
      itemContent={(_, { sn, sources, groups, group, isOpen }) => (
        <DeviceSection
          sn={sn}
          sources={sources}
          isOpen={isOpen}
          onToggle={() => changeView(sn, { isFolded: isOpen })}
          tools={
            !search && (
              <GroupChooser
                sn={sn}
                groups={groups}
                chosen={group}
                onChoose={(groupId) => changeView(sn, { groupId })}
              />
            )
          }
        />
      )}
    />
  );
}
