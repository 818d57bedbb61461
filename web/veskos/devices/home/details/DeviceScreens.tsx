import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { isPairedWith } from '../../../device/project/backupPairs';
import type { DeviceScreenInfo } from '../../../foundation/types/screen';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { formatSize } from '../../../foundation/utils/formatTiming';
import { isPlaceholderScreen } from '../../../screens/lifecycle/isPlaceholderScreen';
import { getScreenKindTag } from '../../../screens/list/describeScreen';
import { getEnabledDeviceScreens } from '../../../screens/list/screenOrder';
import { useScreenStore } from '../../../screens/stores/screenStore';

/**
 * The screens that a device sends, in the order in which the operator has put them. Those that it would take over from
 * the other device of its backup pair follow.
 */
export function DeviceScreens({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const normalScreenList = useScreenStore((state) => state.normalScreenList);
  // The other device has to say so itself. It may have left the pair without this one having heard of it.
  const partner = useDeviceListStore(({ deviceList }) => deviceList.find((device) => isPairedWith(device, sn)));
  const list = (deviceSn: string) =>
    getEnabledDeviceScreens(normalScreenList, deviceSn).filter(({ guid }) => !isPlaceholderScreen(guid));
  const own = list(sn);
  const ofPartner = partner ? list(partner.sn).filter(({ guid }) => !own.some((screen) => screen.guid === guid)) : [];
  const screens = [...own, ...ofPartner];
  if (screens.length === 0) return null;
  return (
    <section>
      <h2 className="group-title">{formatMessage({ id: 'screen-list' })}</h2>
      <ul className="screens">
        {screens.map((screen) => (
          <Screen
            key={screen.guid}
            screen={screen}
            backedUpName={ofPartner.includes(screen) ? partner?.deviceName || partner?.sn : undefined}
          />
        ))}
      </ul>
    </section>
  );
}

function Screen({ screen, backedUpName }: { screen: DeviceScreenInfo; backedUpName: string | undefined }) {
  const formatMessage = useFormatMessage();
  // The size is that of the whole screen, as the device's own record may tell only of its share.
  const whole = useScreenStore(({ allScreen }) => allScreen.find(({ guid }) => guid === screen.guid));
  const count = screen.snList?.length ?? 1;
  const name = screen.general?.name ?? screen.name;
  const facts = [
    getScreenKindTag(screen.screenIdObj.type),
    formatSize((whole ?? screen).mosaic?.window ?? {}),
    count > 1 && formatMessage({ id: 'device-home-shared-screen' }, { count }),
    backedUpName && formatMessage({ id: 'device-home-backed-up-screen' }, { name: backedUpName }),
  ];
  return (
    <li className="tile" data-screen={screen.guid}>
      <strong className="ellipsis" title={name}>
        {name}
      </strong>
      <span className="tags">
        {Boolean(screen.freeze) && (
          <abbr className="tag frozen" title={formatMessage({ id: 'monitor-cabinet-frz' })}>
            FRZ
          </abbr>
        )}
        {Boolean(screen.ftb?.enable) && <abbr className="tag black">FTB</abbr>}
      </span>
      <span className="note quiet ellipsis">{facts.filter(Boolean).join(' · ')}</span>
    </li>
  );
}
