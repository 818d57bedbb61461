import { useSyncExternalStore } from 'react';
import { OnOff, ScreenLoadingType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorStore } from '../../layers/layerEditorStore';
import { isSeen } from './isScreenOnAir';
import { watchAir } from './watchAir';

/** What the audience has of a screen: on air, frozen, black, or half-way through a move of the T-bar. */
export function ScreenMarks({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const members = screen.normalScreenList ?? [screen];
  const isFrozen = members.some(({ freeze }) => freeze === OnOff.on);
  const isBlack = members.some(({ ftb }) => ftb.enable === OnOff.on);
  const isOnAir = useSyncExternalStore(watchAir, () => members.some(isSeen));
  const isMidWay = useEditorStore(({ screenBlockList }) =>
    screenBlockList.some(
      ({ guid, loadingType }) =>
        loadingType === ScreenLoadingType.tbar && members.some((member) => member.guid === guid),
    ),
  );
  const travel = useEditorStore(({ tbarPercent }) => (isMidWay ? Math.round(tbarPercent) : 0));

  const mark = (look: string, text: string, title: string) => (
    <mark className={`tag ${look}`} title={title}>
      {text}
    </mark>
  );
  return (
    <>
      {isOnAir && mark('programme', 'PGM', formatMessage({ id: 'screen-mark-on-air' }))}
      {isFrozen && mark('frozen', 'FRZ', formatMessage({ id: 'screen-mark-frozen' }))}
      {isBlack && mark('black', 'FTB', formatMessage({ id: 'screen-mark-black' }))}
      {isMidWay && mark('midway', `${travel} %`, formatMessage({ id: 'screen-mark-midway' }))}
    </>
  );
}
