/*
 * Offers the sources for a multiviewer's windows in two tabs, one for inputs and one for the
 * programmes and previews of screens. The frame owns the search text and hands it to whichever tab
 * is open. The screen tab turns several sections of the device state into library sources and
 * filters them by that text. Beside the tabs, a component without output holds the echo
 * connections open, so they last across a change of tab and close when the library goes away.
 */
import { useEffect, useMemo, useState } from 'react';
import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import { buildMvrScreenSources } from '../../device/sources/mvrScreenSources';
import { OnOff } from '../../foundation/enums/screen';
import { LayerSourceType, LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useDeviceValue } from '../../foundation/stores/useDeviceValue';
import { stopAll } from '../../foundation/utils/stopAll';
import { getInputEchoParams } from '../../inputs/live/inputEchoParams';
import { openEchoConnect } from '../../inputs/live/VideoEchoManager';
import { useInputSourceStore } from '../../inputs/sources/inputSourceStore';
import { type LibrarySource, matchesSearch } from '../../inputs/sources/librarySource';
import { useScreenLayers } from '../../layers/screenLayers';
import { DeviceSection } from '../sources/DeviceSection';
import { InputSourceWithGroup } from '../sources/InputSourceWithGroup';
import { NoSourceTip } from '../sources/NoSourceTip';
import { SourceLibraryFrame } from '../sources/SourceLibraryFrame';

const TABS = [Tab.InputSource, Tab.Screen] as const;

interface MvrSourceProps {
  sn: string;
  /** The guid of the multiviewer. */
  guid: string;
}

/** What a multiviewer can show: the inputs, programmes and previews of its device. */
export function MvrSourceLibrary({ sn, guid }: MvrSourceProps) {
  // The type comes from TABS, so a tab added there is accepted here, but the choice below treats
  // whatever is not InputSource as the screen tab.
  const [tab, setTab] = useState<(typeof TABS)[number]>(Tab.InputSource);
  return (
    <>
      <SourceLibraryFrame tabs={TABS} tab={tab} onTab={(next) => setTab(next)}>
        {(search) =>
          tab === Tab.InputSource ? (
            <InputSourceWithGroup snList={[sn]} search={search} />
          ) : (
            <ScreenSources sn={sn} guid={guid} search={search} />
          )
        }
      </SourceLibraryFrame>
      <LivePictures sn={sn} />
    </>
  );
}

function ScreenSources({ sn, guid, search }: MvrSourceProps & { search: string }) {
  const screenList = useDeviceSection(sn, DeviceStoreKey.screenList);
  const layerList = useDeviceSection(sn, DeviceStoreKey.layerList);
  const description = useDeviceSection(sn, DeviceStoreKey.xml);
  const workMode = useDeviceValue(sn, DeviceStoreKey.baseInfo, (device) => device?.mode?.workMode);
  const ledScreenList = useLedScreenStore((state) => state.ledScreenList);
  // The windows of this multiviewer itself. Their sources tell the builder below which outputs are
  // in use already.
  const windows = useScreenLayers(guid);
  // Counts only while the search is empty. A search holds the section open and makes the toggle do
  // nothing, and once it is cleared the earlier state returns.
  const [isOpen, setOpen] = useState(true);

  const sources = useMemo((): LibrarySource[] => {
    // Without the device description nothing is built, and the tab shows the tip for a missing
    // source.
    if (!description) return [];
    const found = buildMvrScreenSources({
      sn,
      screenList: screenList ?? [],
      layerList: layerList ?? [],
      isMvr: true,
      deviceWorkMode: workMode,
      ledScreenList: ledScreenList.filter((share) => share.sn === sn),
      usedOutputSourceIds: windows.map(({ source }) => source.general),
    });
    // The check mark comes from the disabled flag that matches the source type. A programme with
    // pgmDisabled set gets the alias "PGM ✓", while a preview looks at pvwDisabled and otherwise
    // stays "PVW".
    return found.map(({ screenId, sourceType, name, window, layerData }) => {
      const isProgramme = sourceType === LayerSourceType.PGM;
      const isUsed = isProgramme ? layerData.pgmDisabled : layerData.pvwDisabled;
      // This window is the rectangle of the source and hides the browser's global of that name.
      const { width, height } = window;
      return {
        sn,
        sourceId: screenId,
        sourceType,
        name,
        width,
        height,
        alias: `${isProgramme ? 'PGM' : 'PVW'}${isUsed ? ' ✓' : ''}`,
      };
    });
  }, [sn, screenList, layerList, description, workMode, ledScreenList, windows]);

  // The tip depends on the unfiltered list. A search without a match therefore leaves an empty
  // section, not the message that there are no sources.
  const shown = sources.filter((source) => matchesSearch(source, search));
  if (sources.length === 0) return <NoSourceTip sourceText={Tab.Screen} />;
  return (
    <div className="screen-list-container">
      <DeviceSection
        sn={sn}
        sources={shown}
        isOpen={search !== '' || isOpen}
        onToggle={() => search || setOpen(!isOpen)}
      />
    </div>
  );
}

/** Keeps the live pictures of the group of inputs running. */
function LivePictures({ sn }: { sn: string }) {
  const signals = useInputSourceStore(({ inputInterfaceList }) => inputInterfaceList[sn]?.sources);
  // The value is dropped. The call is there to render again when the section changes, so that the
  // echo parameters below are worked out anew.
  useDeviceSection(sn, DeviceStoreKey.sourceEchoSwitch);
  // Joined into one string because an effect compares its dependencies by identity: a new array at
  // each render would close and reopen the connections, while equal text leaves them alone.
  const playing = getInputEchoParams({ showMutiDeviceEcho: false, signals: signals ?? [] }, sn)
    .filter(({ echoState, isVirtualDevice }) => echoState === OnOff.on && !isVirtualDevice)
    .map((echo) => echo.sn)
    .join(' ');
  // An empty string opens nothing. Otherwise stopAll gives the one cleanup that React runs before
  // the next set of connections and on unmount.
  useEffect(() => (playing ? stopAll(...playing.split(' ').map(openEchoConnect)) : undefined), [playing]);
  return null;
}
