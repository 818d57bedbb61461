/*
 * Draws up to two devices as boxes in one SVG, with their ports on the inner edges and a curve for
 * each connection. The anchor of every port is worked out first and stored by port id, and the
 * connections then look up both of their ends there. Port rows, anchors and the total height all
 * come from `portTop`, so they stay aligned when a size is changed. Curves are drawn before the
 * boxes and therefore lie beneath them.
 */
import {
  type LinkMapConnection,
  type LinkMapDevice,
  type LinkMapPort,
  LinkPortStatus,
} from '../../device/link/linkMap';
import { colon } from '../../foundation/messages/colon';
import type { MessageId } from '../../foundation/messages/lookup';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

/** The longest name in a box, in characters, so that Chinese ones fit as well. */
const LONGEST_NAME = 12;
/**
 * These sizes are units of the `viewBox`, not pixels, so the whole drawing scales with the space
 * it gets.
 */
const WIDTH = 720;
const BOX_WIDTH = 200;
const PORT = 34;
const PORT_GAP = 10;
const HEAD = 64;

const STATE_TEXTS: Record<LinkPortStatus, MessageId> = {
  [LinkPortStatus.CONNECTED]: 'monitor-linked',
  [LinkPortStatus.DISCONNECTED]: 'monitor-no-link',
  [LinkPortStatus.ERROR]: 'link-port-error',
};
/** The signs for the states of ports, which are not told by colour alone. */
const STATE_SIGNS: Record<LinkPortStatus, string> = {
  [LinkPortStatus.CONNECTED]: '',
  [LinkPortStatus.DISCONNECTED]: '4 4',
  [LinkPortStatus.ERROR]: '1 3',
};

interface LinkMapProps {
  devices: readonly LinkMapDevice[];
  connections: readonly LinkMapConnection[];
}

/**
 * Spreading the string splits it by code points, so a character made of two UTF-16 units is not
 * cut in half. A name of 13 characters becomes its first 11 and the ellipsis, 12 in all.
 */
function cut(name: string): string {
  const signs = [...name];
  return signs.length > LONGEST_NAME ? `${signs.slice(0, LONGEST_NAME - 1).join('')}…` : name;
}
/**
 * Rows are 44 units apart below the head: row 0 starts at 64 and row 2 at 152.
 */
const portTop = (at: number) => HEAD + at * (PORT + PORT_GAP);

/** A diagram of the devices side by side, with their ports facing each other. */
export function LinkMap({ devices, connections }: LinkMapProps) {
  const formatMessage = useFormatMessage();
  // The taller device decides, and the extra 1 keeps room for one row if there are no ports or no
  // devices. Four ports give 64 + 4 * 44 + 8 = 248.
  const height = portTop(Math.max(...devices.map(({ interfaces }) => interfaces.length), 1)) + 8;
  // The left box starts at 1 and the right one at 720 - 200 - 1 = 519, which leaves one unit of
  // margin for the outline.
  const leftOf = (at: number) => (at === 0 ? 1 : WIDTH - BOX_WIDTH - 1);
  // Anchors sit on the facing edges, at x 201 on the left and 519 on the right, halfway down the
  // port. Port ids must differ between the devices, since a later one would replace an earlier
  // one.
  const places = new Map(
    devices.flatMap(({ interfaces }, side) =>
      interfaces.map((port, at) => [
        port.id,
        { port, x: side === 0 ? leftOf(0) + BOX_WIDTH : leftOf(side), y: portTop(at) + PORT / 2 },
      ]),
    ),
  );

  const drawPort = (port: LinkMapPort, side: number, at: number) => {
    // Leaves 8 units between port and inner edge on both sides: 149 to 193 on the left, and from
    // 527 on the right.
    const x = side === 0 ? leftOf(0) + BOX_WIDTH - 52 : leftOf(side) + 8;
    return (
      <g key={port.id} data-port={port.id} data-status={port.status}>
        <title>{`${port.name}${colon()}${formatMessage({ id: STATE_TEXTS[port.status] })}`}</title>
        <rect x={x} y={portTop(at)} width={44} height={PORT} rx={4} strokeDasharray={STATE_SIGNS[port.status]} />
        <text x={x + 22} y={portTop(at) + PORT / 2}>
          {port.name}
        </text>
      </g>
    );
  };

  return (
    <svg
      className="link-map"
      viewBox={`0 0 ${WIDTH} ${height}`}
      role="img"
      aria-label={formatMessage({ id: 'link-mapping-title' })}
    >
      {connections.map(({ id, sourceInterfaceId, targetInterfaceId }) => {
        const [from, to] = [places.get(sourceInterfaceId), places.get(targetInterfaceId)];
        // A connection to a port that is not among the given devices has no place to end and is
        // left out.
        if (!from || !to) return null;
        const states = [from.port.status, to.port.status];
        // A connection counts as connected only if both ends are. Otherwise the first end that is
        // not decides, with the source looked at before the target.
        const status = states.find((state) => state !== LinkPortStatus.CONNECTED) ?? LinkPortStatus.CONNECTED;
        // Both control points lie on this vertical, at 360, so the curve leaves and reaches the
        // ports horizontally.
        const middle = (from.x + to.x) / 2;
        return (
          <path
            key={id}
            data-connection={id}
            data-status={status}
            strokeDasharray={STATE_SIGNS[status]}
            d={`M${from.x} ${from.y}C${middle} ${from.y} ${middle} ${to.y} ${to.x} ${to.y}`}
          />
        );
      })}
      {devices.slice(0, 2).map(({ id, name, ip, version, online, interfaces }, side) => (
        <g key={id} data-device={id} data-online={online}>
          <title>{name}</title>
          <rect className="box" x={leftOf(side)} y={1} width={BOX_WIDTH} height={height - 2} rx={6} />
          <text className="name" x={leftOf(side) + 12} y={24}>
            {cut(name)}
          </text>
          <text className="facts" x={leftOf(side) + 12} y={44}>
            {online ? [ip, version].filter(Boolean).join(' · ') : formatMessage({ id: 'offline' })}
          </text>
          {interfaces.map((port, at) => drawPort(port, side, at))}
        </g>
      ))}
    </svg>
  );
}
