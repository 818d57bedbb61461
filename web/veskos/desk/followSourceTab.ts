import { sourceTabAtom } from '../device/sources/sourceTabs';
import { LayerSourceTabLabel as Tab } from '../foundation/enums/source';
import { stopAll } from '../foundation/utils/stopAll';
import { useConsoleConfigStore } from './stores/consoleConfigStore';

/** Has the source keys and the source library show the same kind of sources. Gives the function that ends it. */
export const followSourceTab = () =>
  stopAll(
    sourceTabAtom.subscribe((signalType) => {
      // The keys stay as they are for the tab of the OSD, which no key shows.
      if (signalType !== Tab.OSDPicture) useConsoleConfigStore.setState({ signalType });
    }),
    useConsoleConfigStore.subscribe(({ signalType }, old) => {
      if (signalType !== old.signalType) sourceTabAtom.set(signalType);
    }),
  );
