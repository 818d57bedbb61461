/*
 * Renders a button for each port with its cabinet counts, its use and its standby label, and turns
 * a click into a chosen port and a drag into a backup pair. The device's own ports are first
 * merged with those of its backup partner, then given their counts, and folded if they are paired
 * by halves. The choice lives in the LED screen store, while the port being dragged is local
 * state. A drop hands the pair to pairPorts and changes nothing here by itself: the rows follow
 * when new data arrives.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { hostListDrags, trackListDrag } from '../../../../kit/gestures/trackListDrag';
import type { DragHandlers } from '../../../../kit/gestures/trackPointerDrag';
import { toast } from '../../../../kit/toast/toast';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { useLedScreenStore } from '../../../api/stores/ledScreenStore';
import { getBackupPartnerSns } from '../../../device/project/backupPairs';
import { LinkState } from '../../../foundation/enums/interface';
import { NetPortMode, NetportBackupMode } from '../../../foundation/enums/ports';
import { OnOff } from '../../../foundation/enums/screen';
import type { NetPortRecord } from '../../../foundation/types/topology';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';
import { foldCabinetRows } from '../../../screens/led/foldCabinetRows';
import type { OpenWall } from '../page/useOpenWall';
import { canBePaired, mergeNetportBackupList, pairPorts, readPortBackup } from './netportBackup';

/**
 * One shared empty list, so that a device without ports gives useMemo the same dependency at each
 * render. A fresh array would make it merge again every time.
 */
const NO_PORTS: readonly NetPortRecord[] = [];

/** The ports of the device. The next cabinet of the chosen one is hung where the operator clicks on the wall. */
export function PortRows({ wall, isIdle }: { wall: OpenWall; isIdle: boolean }) {
  const { sn, shares, cabinets, obstacle } = wall;
  const formatMessage = useFormatMessage();
  const chosen = useLedScreenStore(({ selectNetworkRow }) => selectNetworkRow);
  const partner = useDeviceListStore(({ deviceList }) => getBackupPartnerSns(sn, deviceList)[0]);
  // Without a partner whose screen is in the list this is undefined, and mergeNetportBackupList
  // then returns the own ports as they are.
  const backupPorts = useLedScreenStore(
    ({ ledScreenList }) => ledScreenList.find((share) => share.sn === partner)?.netPortList,
  );
  const [dragged, setDragged] = useState<number>();
  const own = shares[0]?.netPortList ?? NO_PORTS;
  // The merge compares the lists port by port and logs both, so it is not repeated for renders
  // that only mark a dragged or chosen port.
  const ports = useMemo(() => mergeNetportBackupList(backupPorts, own), [backupPorts, own]);
  // The ports of a backup device have pairs of their own.
  const backup = readPortBackup(sn, own);
  // Guards the start of a drag, its drop and the hint in the title. It searches the own ports,
  // since a pair is sent to this device, and gives undefined for an id that is NaN.
  const findPairable = (id: number) => own.find((port) => port.netportID === id && canBePaired(port));

  // Counts the cabinets of this device by port. One without a position adds to the total only, so
  // three cabinets of which two are placed show as 2 of 3.
  const counts = new Map<number, { cabinetNum: number; placedNum: number }>();
  for (const { netportID, cabinetPosition } of cabinets.get(sn) ?? []) {
    const { cabinetNum, placedNum } = counts.get(netportID) ?? { cabinetNum: 0, placedNum: 0 };
    counts.set(netportID, { cabinetNum: cabinetNum + 1, placedNum: placedNum + (cabinetPosition ? 1 : 0) });
  }
  // The order of the spreads matters: the zeros stand for ports without cabinets, and counts that
  // were found overwrite them.
  const counted = ports.map((port) => ({ ...port, cabinetNum: 0, placedNum: 0, ...counts.get(port.netportID) }));
  // The number of pairs that halving gives, rounded down: five physical ports make 2, and the
  // fifth stays single. Fibre ports must not shift this split.
  const half = Math.floor(counted.filter(({ netPortMode }) => netPortMode === NetPortMode.physics).length / 2);
  // Only pairing by halves has the fixed distance between master and backup that folding by half
  // relies on. With other pairs each port shows its own cabinets.
  const rows = backup.mode === NetportBackupMode.port ? foldCabinetRows(counted, half).flat() : counted;

  // The button of a port goes with its card. Left chosen, it would take every click on the wall for good.
  const isLost = chosen?.sn === sn && ports.every(({ netportID }) => netportID !== chosen.netportID);
  // The store is written in an effect, as rendering must not change it. A port chosen on another
  // device does not count as lost.
  useEffect(() => {
    if (isLost) useLedScreenStore.setState({ selectNetworkRow: undefined });
  }, [isLost]);

  // Another console may lock the wall during a drag.
  const findObstacle = useEffectEvent(() => obstacle);
  // Kept in a ref, as a new drag must not cause a render. It is empty until the first press that
  // starts tracking.
  const cancelDrag = useRef<() => void>(undefined);
  // A key of the desk may choose another wall, and the ports under the pointer are then those of its device.
  useEffect(() => () => cancelDrag.current?.(), [sn]);

  function drag(event: React.PointerEvent, masterOrBackup: number): void {
    if (obstacle || !findPairable(masterOrBackup)) return;
    // These handlers belong to the render in which the press came, so a later obstacle reaches
    // them only through findObstacle. The drop looks up the closest data-port, because the pointer
    // may be over a text inside the button. Outside the list the id is NaN, which no port has, and
    // nothing is sent.
    const handlers: DragHandlers = {
      onStart: () => setDragged(masterOrBackup),
      onCancel: () => setDragged(undefined),
      onDrop({ clientX, clientY }) {
        setDragged(undefined);
        const under = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-port]');
        const masterNetportId = Number(under?.dataset.port);
        if (!findPairable(masterNetportId) || masterNetportId === masterOrBackup) return;
        const bar = findObstacle();
        if (bar) toast.info(bar);
        else void pairPorts(sn, { masterNetportId, backupNetportId: masterOrBackup });
      },
    };
    // The press is passed on whatever its button or pointer is; drag itself does not look at them.
    cancelDrag.current = trackListDrag(event.nativeEvent, handlers, { scrolls: 'both' });
  }

  return (
    <ul ref={hostListDrags} className="port-rows" aria-label={formatMessage({ id: 'screen-led-network-list' })}>
      {rows.map((port) => {
        const { netportID, netportIndex, fiberPortId, cabinetNum, placedNum, useRatio, linkState } = port;
        // A fibre port shows its own number. Others have 0 there and fall back to the index, which
        // starts at zero: index 0 is shown as 1.
        const index = fiberPortId || netportIndex + 1;
        // Looks for the pair in which this port is the backup, so a master finds none. If the
        // pairs are unknown, a standby port is labelled without the number of its master.
        const pair = backup.pairs.find(({ backupNetportId }) => backupNetportId === netportID);
        const master = pair && findPairable(pair.masterNetportId);
        // Port ids are not unique across devices, so the serial number has to match too.
        const isChosen = chosen?.sn === sn && chosen.netportID === netportID;
        return (
          <li key={`${netportID} ${fiberPortId}`}>
            <button
              type="button"
              data-port={netportID}
              data-linked={linkState === LinkState.normalLink}
              data-dragged={dragged === netportID}
              aria-pressed={isChosen}
              disabled={!isIdle}
              title={findPairable(netportID) && formatMessage({ id: 'wall-backup-drag' })}
              onPointerDown={(event) => drag(event, netportID)}
              onClick={({ detail }) => {
                // The second click of a double click would take the choice back.
                if (detail <= 1)
                  useLedScreenStore.setState({ selectNetworkRow: isChosen ? undefined : { sn, netportID } });
              }}
            >
              <strong>{formatMessage({ id: fiberPortId ? 'wall-fibre-port' : 'wall-port' }, { index })}</strong>
              <span className="quiet">
                {formatMessage({ id: 'wall-port-placed' }, { placed: placedNum, total: cabinetNum })}
              </span>
              <span data-full={useRatio > 100}>{`${useRatio} %`}</span>
              {port.backupState === OnOff.on && (
                <span className="standby">
                  {formatMessage({ id: 'wall-port-standby' })}
                  {master && ` ${master.netportIndex + 1}`}
                </span>
              )}
            </button>
          </li>
        );
      })}
    </ul>
  );
}
