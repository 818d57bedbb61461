import { useEffect, useRef, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { PanelRadio } from '../../../kit/controls/smallControls';
import { LayerSourceTabLabel } from '../../foundation/enums/source';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { SearchInput } from '../../foundation/ui/SearchInput';
import { useEditorStore } from '../../layers/layerEditorStore';
import { listShownDevices } from '../mainLayout/shownDevices';
import { DragBoxOverlay } from './DragBoxOverlay';
import { InputSourceWithGroup } from './InputSourceWithGroup';
import { OrderMenu } from './OrderMenu';
import { hostSourceDrags } from './pressSource';
import { ScreenSourceList } from './ScreenSourceList';
import { SourceDialogHost } from './SourceDialogHost';
import './sourceLibrary.css';

const TABS = [
  { val: LayerSourceTabLabel.Input, List: InputSourceWithGroup, Tools: OrderMenu },
  { val: LayerSourceTabLabel.Screen, List: ScreenSourceList, Tools: undefined },
] as const;

/** What can be put on the screens of the canvas: the sources of their devices. */
export function SourceLibrary() {
  const formatMessage = useFormatMessage();
  const snList = useEditorStore(useShallow(listShownDevices));
  const [tabIndex, setTabIndex] = useState(0);
  const [search, setSearch] = useState('');
  const panel = useRef<HTMLDivElement>(null);
  useEffect(() => (panel.current ? hostSourceDrags(panel.current) : undefined), []);
  const { val, List, Tools } = TABS[tabIndex] ?? TABS[0];

  return (
    <section className="source-library" aria-label={formatMessage({ id: 'device-source-list' })}>
      <header className="title-bar">
        <PanelRadio tabArray={TABS} clickedIndex={tabIndex} onClick={setTabIndex} />
        {Tools && <Tools />}
        <SearchInput
          id="source-search"
          placeholder={formatMessage({ id: 'source-library-search' })}
          value={search}
          onChange={setSearch}
        />
      </header>
      <div ref={panel} role="tabpanel" aria-label={formatMessage({ id: val })}>
        <List snList={snList} search={search.trim()} />
      </div>
      <DragBoxOverlay />
      <SourceDialogHost />
    </section>
  );
}
