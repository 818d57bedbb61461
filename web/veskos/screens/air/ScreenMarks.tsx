import { isOnAny } from '../../device/screenRules/commonState';
import { ScreenLoadingType } from '../../foundation/enums/screen';
import type { ScreenRecord } from '../../foundation/types/screenRecord';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useEditorFields } from '../../layers/useEditorFields';
import { isSeen } from './isScreenOnAir';
import { useAir } from './useAir';

const TRAVEL_FIELDS = ['screenBlockList', 'tbarPercent'] as const;

/** What the audience has of a screen: on air, frozen, black, or half-way through a move of the T-bar. */
export function ScreenMarks({ screen }: { screen: ScreenRecord }) {
  const formatMessage = useFormatMessage();
  const members = screen.normalScreenList ?? [screen];
  const isFrozen = members.some((member) => isOnAny(member, ({ freeze }) => freeze));
  const isBlack = members.some((member) => isOnAny(member, ({ ftb }) => ftb.enable));
  const isOnAir = useAir(screen, () => members.some(isSeen));
  const travel = useEditorFields(TRAVEL_FIELDS, ({ screenBlockList, tbarPercent }) => {
    const isMidWay = screenBlockList.some(
      ({ guid, loadingType }) =>
        loadingType === ScreenLoadingType.tbar && members.some((member) => member.guid === guid),
    );
    return isMidWay ? Math.round(tbarPercent) : undefined;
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
      {travel !== undefined && mark('midway', `${travel} %`, formatMessage({ id: 'screen-mark-midway' }))}
    </>
  );
}
