import { isOnAny } from '../../device/screenRules/commonState';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorFields } from '../../layers/useEditorFields';
import { isSeen } from './isScreenOnAir';
import { useAir } from './useAir';

const TRAVEL_FIELDS = ['screenBlockList', 'screenEditSelectEdit', 'tbarPercent'] as const;

/** What the audience has of a screen: on air, frozen, black, or half-way through a move of the T-bar. */
export function ScreenMarks({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const members = screen.normalScreenList ?? [screen];
  const isFrozen = members.some((member) => isOnAny(member, ({ freeze }) => freeze));
  const isBlack = members.some((member) => isOnAny(member, ({ ftb }) => ftb.enable));
  const isOnAir = useAir(screen, () => members.some(isSeen));
  const travel = useEditorFields(TRAVEL_FIELDS, ({ screenBlockList, screenEditSelectEdit, tbarPercent }) => {
    const midWay = screenBlockList.filter(
      ({ guid, loadingType }) =>
        loadingType === ScreenLoadingType.tbar && members.some((member) => member.guid === guid),
    );
    if (midWay.length === 0) return undefined;
    // The T-bar of the page stands where the chosen screens are. Others may have another hand's anywhere.
    const isInHand = midWay.some(({ guid }) => screenEditSelectEdit.selectScreenslist.includes(guid));
    return isInHand && tbarPercent > 0 ? `${Math.round(tbarPercent)} %` : formatMessage({ id: 'ect-lever-type-0' });
  });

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
      {travel !== undefined && mark('midway', travel, formatMessage({ id: 'screen-mark-midway' }))}
    </>
  );
}
