import { Fragment, useState } from 'react';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import type { ScreenType } from '../../foundation/enums/screen';
import { IconButton } from '../../foundation/ui/IconButton';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { PanelSection } from '../../foundation/ui/PanelSection';
import { PopupMenu } from '../../foundation/ui/PopupMenu';
import { FoldButton, SidePanel } from '../../foundation/ui/SidePanel';
import { DeleteScreenDialog } from '../lifecycle/DeleteScreenDialog';
import { addEmptyScreen } from '../lifecycle/emptyScreens';
import { startCreateScreen } from '../lifecycle/saveScreen';
import { getSuperScreenTextIds } from '../lifecycle/screenNames';
import { useScreenStore } from '../stores/screenStore';
import { ScreenGroup } from './ScreenGroup';
import { useOrderedScreens } from './useOrderedScreens';
import './screenList.css';

interface ScreenListPaneProps {
  /** The types of the listed screens. With it, super screens are left out as well. */
  types?: readonly ScreenType[];
}

export function ScreenListPane({ types }: ScreenListPaneProps) {
  const formatMessage = useFormatMessage();
  const all = useOrderedScreens();
  const screens = types ? all.filter(({ type, isSuperScreen }) => !isSuperScreen && types.includes(type)) : all;
  const listed = screens.map(({ id }) => id);
  const isLoading = useScreenStore(({ fetchingScreenListCount }) => fetchingScreenListCount > 0);
  const superName = useDeviceListStore(() => getSuperScreenTextIds().name);
  const [doomedGuid, askToDelete] = useState<string>();
  const title = formatMessage({ id: 'screen-list' });
  const groups = [false, true].map((isSuper) => ({
    label: isSuper ? formatMessage({ id: superName }) : title,
    rows: screens.filter(({ isSuperScreen }) => isSuperScreen === isSuper),
  }));
  if (screens[0]?.isSuperScreen) groups.reverse();

  const commands = [
    {
      key: 'screen',
      id: 'screen-normal-create',
      onClick: () => startCreateScreen('screen', undefined, types?.[0]),
    },
    { key: 'empty', id: 'screen-list-add-empty', onClick: () => addEmptyScreen() },
    { key: 'super', id: getSuperScreenTextIds().create, onClick: () => startCreateScreen('superScreen') },
  ] as const;
  // A list of only some types offers no command whose result would not be seen there.
  const offered = types ? commands.slice(0, 1) : commands;
  const tools = (
    <>
      <PopupMenu items={offered.map(({ id, ...item }) => ({ ...item, label: formatMessage({ id }) }))}>
        <IconButton icon="icon-add-line" label={formatMessage({ id: 'screen-add' })} aria-haspopup="menu" />
      </PopupMenu>
      <FoldButton />
    </>
  );

  return (
    <>
      <SidePanel name="left-screen" side="left" label={title}>
        <PanelSection className="screen-list" title={title} note={screens.length || undefined} tools={tools}>
          <div className="groups">
            {screens.length === 0 && (
              <p className="no-rows">{formatMessage({ id: isLoading ? 'device-home-loading' : 'screen-list-none' })}</p>
            )}
            {groups.map(({ label, rows }) => (
              <Fragment key={label}>
                {/* The title of the panel stands for the first group of screens. */}
                {rows[0] && !(rows[0] === screens[0] && label === title) && <h3 className="group-title">{label}</h3>}
                <ScreenGroup label={label} screens={rows} listed={listed} onDelete={askToDelete} />
              </Fragment>
            ))}
          </div>
        </PanelSection>
      </SidePanel>
      {doomedGuid && <DeleteScreenDialog guid={doomedGuid} onClose={() => askToDelete(undefined)} />}
    </>
  );
}
