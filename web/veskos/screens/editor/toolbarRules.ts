import { SpliceMode } from '../../foundation/enums/screen';
import { formatMessage } from '../../foundation/messages/lookup';
import { isPlaceholderScreen } from '../lifecycle/isPlaceholderScreen';
import { findEditObstacle } from '../mosaic/findEditObstacle';
import type { ScreenFields } from '../stores/screenStore';

export type ToolbarGroup = 'screenAlign' | 'screenArrangement' | 'fit-select' | 'layout';

type ToolbarFacts = Pick<ScreenFields, 'currentScreen' | 'selectInterfaces' | 'currentSpliceMode'>;

/** Why each group of buttons is disabled. A group that can be used has no entry. */
export function getDisabledToolbarButtons(state: ToolbarFacts): Record<ToolbarGroup, string | undefined> {
  const { currentScreen: screen, selectInterfaces, currentSpliceMode } = state;
  const when = (applies: boolean, id: Parameters<typeof formatMessage>[0]['id']) =>
    applies ? formatMessage({ id }) : undefined;
  const obstacle = screen ? findEditObstacle(screen) : formatMessage({ id: 'output-editor-no-screen' });
  const tooFew = when(selectInterfaces.length < 2, 'output-editor-select-two');
  const advanced = when(currentSpliceMode === SpliceMode.advancedSplicing, 'output-editor-advanced');
  return {
    screenAlign: obstacle ?? tooFew,
    screenArrangement: obstacle ?? tooFew ?? advanced,
    'fit-select': when(selectInterfaces.length === 0, 'screen-attribute-interface-tips'),
    layout: obstacle ?? advanced ?? when(isPlaceholderScreen(screen?.guid ?? ''), 'screen-empty-not-add-output'),
  };
}
