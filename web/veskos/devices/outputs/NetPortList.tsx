/*
 * Lists the network ports of a sender as buttons that switch the locating of their cabinets on and
 * off. The ports and fibers come from the device store, while the located ports come from the
 * shared maintenance state, kept per serial number. A click only calls toggleLocating; the pressed
 * look follows from that state and is not kept here.
 */
import { LinkState } from '../../foundation/enums/interface';
import { DeviceStoreKey } from '../../foundation/stores/deviceStoreKey';
import { useDeviceSection } from '../../foundation/stores/useDeviceSection';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { useBoxMaintain } from '../maintain/boxMaintainPresenter';
import { useStopLocating } from '../maintain/useStopLocating';
import { PORT_STATE_TEXTS, readPortState, toggleLocating } from './netPorts';
import './netPorts.css';

/** The ports of an LED sender. A click on one shows where its cabinets hang, for as long as the page is open. */
export function NetPortList({ sn }: { sn: string }) {
  const formatMessage = useFormatMessage();
  const ports = useDeviceSection(sn, DeviceStoreKey.netPortList) ?? [];
  const fibers = useDeviceSection(sn, DeviceStoreKey.baseInfo)?.fibers;
  // The fallback stands outside the selector, which would otherwise return a new array on each
  // call.
  const located = useBoxMaintain((state) => state.located[sn]) ?? [];
  // This hook has to run before the early return below, as React needs the same hooks in the same
  // order on each render, also when the ports arrive later.
  useStopLocating(sn);
  if (ports.length === 0) return null;
  return (
    <section>
      <h2 className="group-title">{formatMessage({ id: 'screen-led-network-list' })}</h2>
      <ul className="net-ports">
        {ports.map((port) => {
          const { netportID, netportIndex, fiberPortId, linkState } = port;
          // Any state other than normalLink disables the button and changes its hint. The text
          // beside the name is worked out separately, from the port together with the fibers.
          const isLinked = linkState === LinkState.normalLink;
          return (
            <li key={`${netportID} ${fiberPortId}`}>
              <button
                type="button"
                className="list-row"
                data-port={netportID}
                data-linked={isLinked}
                aria-pressed={located.includes(netportID)}
                disabled={!isLinked}
                title={formatMessage({ id: isLinked ? 'net-port-locate' : 'net-port-not-linked' })}
                onClick={() => void toggleLocating(sn, netportID)}
              >
                <strong>{formatMessage({ id: 'wall-port' }, { index: netportIndex + 1 })}</strong>
                <span className="quiet">{formatMessage({ id: PORT_STATE_TEXTS[readPortState(port, fibers)] })}</span>
              </button>
            </li>
          );
        })}
      </ul>
    </section>
  );
}
