// The kinds of sources that the keys can show. A small desk may have no keys for logos or for backgrounds.
import { useEffect, useState } from 'react';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import { LayerSourceTabLabel as Tab } from '../../foundation/enums/source';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { smallDeviceCapabilities } from '../areas/bindableItems';
import { listSourceKindOptions } from '../areas/sourceKindOptions';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';

function useKeysFor(): (tab: Tab) => boolean {
  const { consoleType, orlanminiSelectedSn } = useConsoleConfigStore();
  useBizModelStore(({ miniFeatureXmlMap }) => miniFeatureXmlMap);
  if (consoleType !== ConsoleType.orlanmini) return () => true;
  const { isSupportLogo, isSupportBkg } = smallDeviceCapabilities(orlanminiSelectedSn);
  return (tab) => (tab === Tab.LogoPicture ? isSupportLogo : tab !== Tab.Bkg || isSupportBkg);
}

/** Gives the tabs of the list from which sources are laid on keys. */
export function useSourceTabs(): readonly Tab[] {
  const hasKeysFor = useKeysFor();
  return useConsoleConfigStore(({ signalTypeList }) => signalTypeList).filter(hasKeysFor);
}

type KindOptions = Awaited<ReturnType<typeof listSourceKindOptions>>;

/** Gives the kinds of one device's sources, to choose from. */
export function useSourceKinds(sn: string | undefined): KindOptions {
  const formatMessage = useFormatMessage();
  const hasKeysFor = useKeysFor();
  const device = useBizModelStore(({ deviceListModel }) => deviceListModel.find(({ id }) => id === sn));
  const xmlCacheVersion = useBizModelStore((state) => state.xmlCacheVersion);
  const [kinds, setKinds] = useState<KindOptions>([]);
  useEffect(() => {
    let isCurrent = true;
    void (device ? listSourceKindOptions(formatMessage, device) : Promise.resolve([])).then(
      (options) => isCurrent && setKinds(options),
    );
    return () => {
      isCurrent = false;
    };
  }, [device, formatMessage, xmlCacheVersion]);
  return kinds.filter(({ value }) => hasKeysFor(value));
}
