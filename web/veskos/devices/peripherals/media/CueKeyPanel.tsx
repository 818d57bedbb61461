import { sendKeyDown, sendKeyUp } from '../../../desk/keyboard/keyActions';
import { isPageKeyMode } from '../../../desk/keys/definitions';
import { KeyPanelView } from '../../../desk/panel/KeyPanelView';
import type { useKeyPanelData } from '../../../desk/panel/useKeyPanelData';
import { useKeySkin } from '../../../desk/panel/useKeySkin';
import { DeskUseType } from '../../../foundation/enums/deskConfig';
import type { KeyButton } from '../../../foundation/types/deskKeys';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

export type PresetKeys = ReturnType<typeof useKeyPanelData>;

/** The height of one area of two rows, and of two joined ones, each with the frame of its keys. */
const HEIGHT_PX = { single: 148, joined: 347.5 };

interface CueKeyPanelProps {
  keys: PresetKeys;
  onKeyUp?(key: KeyButton): void;
}

/**
 * The preset keys of the desk, on which programmes can be laid. The page keys among them turn the pages of the desk
 * itself.
 */
export function CueKeyPanel({ keys: { keyBoardData, isCombination, isLoaded }, onKeyUp }: CueKeyPanelProps) {
  const formatMessage = useFormatMessage();
  const { skinData } = useKeySkin();
  const turnsPage = ({ keyMode, disabled }: KeyButton) => isPageKeyMode(keyMode) && !disabled;
  if (keyBoardData.length === 0) {
    const id = isLoaded ? 'desk-no-preset-keys' : 'desk-dark-loading';
    return <p className="no-rows">{formatMessage({ id })}</p>;
  }
  return (
    <KeyPanelView
      keyList={keyBoardData}
      skin={skinData.current}
      useType={DeskUseType.useModel}
      height={isCombination ? HEIGHT_PX.joined : HEIGHT_PX.single}
      onKeyDown={(key) => turnsPage(key) && void sendKeyDown(key.key)}
      onKeyUp={(key) => (turnsPage(key) ? void sendKeyUp(key.key) : onKeyUp?.(key))}
    />
  );
}
