import { PanelRadio } from '../../../../kit/controls/smallControls';
import { LayerSourceTabLabel as Tab } from '../../../foundation/enums/source';
import { createAtom } from '../../../foundation/stores/atom';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { PictureGallery } from '../gallery/PictureGallery';
import type { SourceListProps } from '../InputSourceWithGroup';
import { LiveBkgListPanel } from '../liveBkg/LiveBkgListPanel';
import { BkgSwitch } from './BkgSwitch';
import { SolidBkgPanel } from './SolidBkgPanel';
import './background.css';

const KINDS = [Tab.Picture, Tab.SolidColorBkg, Tab.LiveBKG];

/** The kind of background that the operator has chosen, by its place. It stays while other tabs or pages are open. */
const chosenKindAtom = createAtom('background-kind', 0);

/** The tab for what lies behind all layers of a screen: a picture, a plain colour or live sources. */
export function BackgroundTab(props: SourceListProps) {
  const kindIndex = useAtomValue(chosenKindAtom);
  const kind = KINDS[kindIndex];
  return (
    <div className="background-tab">
      <header>
        <PanelRadio tabArray={KINDS} clickedIndex={kindIndex} onClick={chosenKindAtom.set} />
        <BkgSwitch />
      </header>
      {kind === Tab.Picture && <PictureGallery {...props} tab={Tab.Bkg} />}
      {kind === Tab.SolidColorBkg && <SolidBkgPanel />}
      {kind === Tab.LiveBKG && <LiveBkgListPanel search={props.search} />}
    </div>
  );
}
