// The actions of the keys that change whose sources the desk's pages show, and which kind of them.
import { nextAfter } from '../../../common/nextAfter';
import { ConfigManage } from '../../foundation/config/runtimeConfig';
import { ConsoleType } from '../../foundation/enums/deskConfig';
import type { CommandCategory } from '../../foundation/enums/keyArea';
import { VirtualConsoleTag } from '../../foundation/enums/messages';
import type { LayerSourceTabLabel } from '../../foundation/enums/source';
import { getTabOfArea } from '../areas/bindableItems';
import { useBizModelStore } from '../stores/bizModelStore';
import { useConsoleConfigStore } from '../stores/consoleConfigStore';
import { crossWindowMessenger } from '../windows/windowMessengers';

/** Whether this is the desk's window. It has no devices of its own: the main page loads the sources, and sends them. */
export const isDeskWindow = () => ConfigManage.getInstance().getExpandCfg().IsNormalScreen === true;

export function switchToNextDevice(): void {
  const { selectDeviceSn, currentAttrIndex, setSelectDeviceSn } = useConsoleConfigStore.getState();
  const snList = useBizModelStore.getState().deviceListModel.map(({ id }) => id);
  const next = nextAfter(snList, selectDeviceSn);
  if (!next) return;
  setSelectDeviceSn(next);
  askForSources(VirtualConsoleTag.changeDeviceTag, next, currentAttrIndex);
}

/** Shows the next kind of sources. On the small console the area tells the kind. */
export function switchToNextSourceKind(areaType?: CommandCategory): void {
  const { consoleType, signalTypeList, currentAttrIndex, selectDeviceSn, setCurrentAttrIndex } =
    useConsoleConfigStore.getState();
  const next =
    consoleType === ConsoleType.orlanmini && areaType
      ? getTabOfArea(areaType)
      : nextAfter(signalTypeList, currentAttrIndex);
  if (!next || next === currentAttrIndex) return;
  setCurrentAttrIndex(next);
  askForSources(VirtualConsoleTag.changeSourceTypeTag, selectDeviceSn, next);
}

/** Has the device's sources of this kind listed. */
export function askForSources(
  tag: VirtualConsoleTag.changeDeviceTag | VirtualConsoleTag.changeSourceTypeTag,
  sn: string | undefined,
  signalType: LayerSourceTabLabel,
): void {
  if (isDeskWindow()) void crossWindowMessenger.sendMessageToVesko({ tag, data: { sn: sn ?? '', signalType } });
  else if (sn)
    void import('../areas/loadSourceItems').then(({ loadDeviceInputList }) => loadDeviceInputList(sn, signalType));
}

/** Has the device's sources of every kind listed, to choose from. */
export function askForSourceMap(sn: string): void {
  const { currentAttrIndex: signalType } = useConsoleConfigStore.getState();
  const data = { sn, signalType };
  if (!isDeskWindow())
    void import('../feeders/businessFeed').then(({ refreshInputSourceMap }) => refreshInputSourceMap(sn));
  else void crossWindowMessenger.sendMessageToVesko({ tag: VirtualConsoleTag.changeBatchBindDeviceTag, data });
}
