import { useLedScreenStore } from '../../api/stores/ledScreenStore';
import type { MessageId } from '../../foundation/messages/lookup';
import type { LedScreenShare } from '../../foundation/types/topology';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { ScreensAtStake } from '../settings/ScreensAtStake';
import type { CabinetMaintenanceRow } from './cabinetRows';

type Cabinet = Pick<CabinetMaintenanceRow, 'sn' | 'cabinetID'>;

/** Lists the screens that any of these cabinets hang on. Each device numbers its own cabinets. */
function listScreensOf(cabinets: readonly Cabinet[], shares: readonly LedScreenShare[]): string[] {
  const names = new Set(cabinets.map(({ sn, cabinetID }) => `${sn} ${cabinetID}`));
  return shares
    .filter(({ sn, canvasInfoList }) =>
      canvasInfoList.some(({ topologyList }) => topologyList.some(({ cabinetID }) => names.has(`${sn} ${cabinetID}`))),
    )
    .map(({ guid }) => guid);
}

interface ChosenCabinetsProps {
  cabinets: readonly Cabinet[];
  /** The text that says what happens to their screens on air. */
  messageId?: MessageId;
}

/** What a question about cabinets is about: how many they are, and which screens the audience sees on them. */
export function ChosenCabinets({ cabinets, messageId }: ChosenCabinetsProps) {
  const formatMessage = useFormatMessage();
  const shares = useLedScreenStore(({ ledScreenList }) => ledScreenList);
  return (
    <>
      <p className="quiet">{formatMessage({ id: 'box-maintain-select-data' }, { num: cabinets.length })}</p>
      <ScreensAtStake
        snList={cabinets.map(({ sn }) => sn)}
        guids={listScreensOf(cabinets, shares)}
        messageId={messageId}
      />
    </>
  );
}
