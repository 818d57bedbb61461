import { useState } from 'react';
import { useDeviceStoresByKey } from '../../device/hooks/useDeviceStoresByKey';
import { useEmptyText } from '../../device/hooks/useEmptyText';
import { getPgmSourceScreens } from '../../device/sources/pgmSourceScreens';
import { ScreenType } from '../../foundation/enums/screen';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { NoSelectionView } from '../../foundation/ui/NoSelectionView';
import { matchesSearch } from '../../inputs/sources/librarySource';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isEditingLiveBkg } from '../../layers/liveBkg/liveBkgEditStore';
import { DeviceSection } from './DeviceSection';
import type { SourceListProps } from './InputSourceWithGroup';
import { NoSourceTip } from './NoSourceTip';

/**
 * The programmes of screens as sources. One device is open at a time: the first, whenever the list has changed. A search
 * looks into all.
 */
export function ScreenSourceList({ snList, search }: SourceListProps) {
  const describeEmpty = useEmptyText(snList);
  const all = useEditorStore(({ screenListModel }) => screenListModel);
  // A live background cannot show a multiviewer.
  const isLiveBkg = useEditorStore(isEditingLiveBkg);
  const screens = isLiveBkg ? all.filter(({ type }) => type !== ScreenType.MVR) : all;
  const activeGuid = useEditorStore(({ activatedScreen }) => activatedScreen?.guid);
  // The description of a device may be loaded after its screens.
  useDeviceStoresByKey(snList, DeviceStoreKey.xml);
  const [choice, setChoice] = useState<{ content: string; sn?: string }>();

  const sections = snList.flatMap((sn) => {
    const sources = getPgmSourceScreens({ sn, description: readDeviceXml(sn) }, screens, activeGuid);
    return sources.length > 0 ? { sn, sources } : [];
  });
  const content = JSON.stringify(sections);
  const openSn = choice?.content === content ? choice.sn : sections[0]?.sn;
  const found = sections.flatMap(({ sn, sources: all }) => {
    const sources = all.filter((source) => matchesSearch(source, search));
    return sources.length > 0 ? { sn, sources } : [];
  });

  if (found.length === 0) {
    if (!search) return <NoSourceTip sourceText={LayerSourceTabLabel.Screen} />;
    return <NoSelectionView icon="deviceList-search" message={describeEmpty('search-data-empty')} />;
  }
  return (
    <div className="screen-list-container">
      {found.map(({ sn, sources }) => (
        <DeviceSection
          key={sn}
          sn={sn}
          sources={sources}
          isOpen={search !== '' || sn === openSn}
          onToggle={() => search || setChoice({ content, sn: sn === openSn ? undefined : sn })}
        />
      ))}
    </div>
  );
}
