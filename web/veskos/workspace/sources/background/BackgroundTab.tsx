import { useState } from 'react';
import { PanelRadio } from '../../../../kit/controls/smallControls';
import { LayerSourceTabLabel as Tab } from '../../../foundation/enums/source';
import { PictureGallery } from '../gallery/PictureGallery';
import type { SourceListProps } from '../InputSourceWithGroup';
import { BkgSwitch } from './BkgSwitch';
import { SolidBkgPanel } from './SolidBkgPanel';
import './background.css';

const KINDS = [Tab.Picture, Tab.SolidColorBkg];

/** What can be shown behind all layers of a screen: a picture or a plain colour. */
export function BackgroundTab(props: SourceListProps) {
  const [kindIndex, setKindIndex] = useState(0);
  return (
    <div className="background-tab">
      <header>
        <PanelRadio tabArray={KINDS} clickedIndex={kindIndex} onClick={setKindIndex} />
        <BkgSwitch />
      </header>
      {KINDS[kindIndex] === Tab.SolidColorBkg ? <SolidBkgPanel /> : <PictureGallery {...props} tab={Tab.Bkg} />}
    </div>
  );
}
