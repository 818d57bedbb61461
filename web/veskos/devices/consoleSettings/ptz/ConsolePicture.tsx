import { useStore } from 'zustand';
import { ConfigManage } from '../../../foundation/config/runtimeConfig';
import { isHalfScreenSource, splitLayoutStore } from '../../../foundation/stores/splitLayout';

/**
 * The decoration of the page on the larger consoles, while it has the whole screen: one picture with the brand, and one
 * of the console.
 */
export function ConsolePicture() {
  const isMvrOpen = useStore(splitLayoutStore, ({ source }) => isHalfScreenSource(source));
  if (isMvrOpen) return null;
  switch (ConfigManage.getCfg()?.runtime) {
    case 'orlanpro':
      return <Brand />;
    case 'skeldapro':
      return <Console />;
    default:
      return null;
  }
}

const Brand = () => (
  <svg className="console-picture" data-picture="brand" viewBox="0 0 240 56" aria-hidden="true">
    <path d="M6 10 26 46 46 10" />
    <path d="M16 10 26 28 36 10" />
    <text x="64" y="40">
      VESKO
    </text>
  </svg>
);

const rows = (count: number) => Array.from({ length: count }, (_, index) => index);

/** The console as a picture: two screens above the keys, and the lever at the right. */
const Console = () => (
  <svg className="console-picture" data-picture="console" viewBox="0 0 240 120" aria-hidden="true">
    <path d="M14 8h212l8 104H6z" />
    <path d="M28 16h84v32H28zM120 16h92v32h-92z" />
    {rows(3).map((row) =>
      rows(9).map((column) => (
        <rect key={`${row} ${column}`} x={26 + column * 16} y={58 + row * 16} width="11" height="11" />
      )),
    )}
    <path d="M196 58v43M186 74h20v8h-20z" />
  </svg>
);
