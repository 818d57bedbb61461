/*
 * Turns the elements of a card into connectors and groups. PanelElements draws a PanelGroup for
 * each element that is not an interface, and the group draws its own elements through
 * PanelElements again, so groups may lie within groups. Both kinds of press end in
 * chooseConnector: a connector passes on the click that was resolved for it, a group the record of
 * its first connector.
 */
import { useCallback } from 'react';
import { DeviceTreeClickEvent } from '../../foundation/enums/interface';
import { useAtomValue } from '../../foundation/stores/useAtomValue';
import { chooseConnector } from '../attributes/chooseConnector';
import { lastDeviceClickAtom } from '../attributes/deviceClick';
import { drawnButton } from './drawnButton';
import { type PanelElement, PanelElementType } from './layout/panelLayout';
import { PanelConnector } from './PanelConnector';
import type { PanelClick } from './panelClick';
import { findTargetInterfaces, type PanelPicture } from './panelPicture';
import { readPanelDevice } from './readPanelDevice';

interface PanelElementsProps {
  sn: string;
  elements: readonly PanelElement[];
  picture: PanelPicture;
  /** Whether the elements lie in a group whose name stands below all of its connectors. */
  isNamedTogether?: boolean;
}

/** The connectors of a card, some of them in groups. */
export function PanelElements({ sn, elements, picture, isNamedTogether = false }: PanelElementsProps) {
  const clicked = useAtomValue(lastDeviceClickAtom);
  // PanelConnector compares interface ids without the serial number, so a click on another device
  // must be dropped here, or it could mark a connector of this one.
  const click = clicked?.payload.sn === sn ? clicked : undefined;
  // PanelConnector is memoized, and a new function at each render would draw all connectors again.
  const choose = useCallback((wanted: PanelClick) => chooseConnector(sn, wanted), [sn]);
  return elements.map((element) =>
    element.type === PanelElementType.interface ? (
      <PanelConnector
        key={element.id}
        sn={sn}
        element={element}
        picture={picture}
        click={click}
        isNamedTogether={isNamedTogether}
        onClick={choose}
      />
    ) : (
      <PanelGroup key={element.id} sn={sn} element={element} picture={picture} />
    ),
  );
}

/** Connectors that form one input or output. Its name opens the settings of the first that is there. */
function PanelGroup({ sn, element, picture }: { sn: string; element: PanelElement; picture: PanelPicture }) {
  // Only an explicit false, as set by a lock, takes the button from a group. A connector needs a
  // true value instead.
  const { id, position, size, customElement, label, supportSelect } = element;
  const { width = 0, height = 0 } = size ?? {};
  const frame = customElement?.groupPosition;
  const open = () => {
    // Looked up at the press and not while drawing, so it goes by what is there at that moment. If
    // nothing is found, the press does nothing.
    const [first] = findTargetInterfaces(id, readPanelDevice(sn));
    if (first) chooseConnector(sn, { type: DeviceTreeClickEvent.clickInterface, payload: first.record });
  };
  return (
    <g className="panel-group" transform={`translate(${position?.left ?? 0} ${position?.top ?? 0})`}>
      <rect x={(frame?.left ?? 0) + 1} y={frame?.top ?? 0} width={width - 2} height={height} rx={3} />
      <PanelElements
        sn={sn}
        elements={customElement?.elements ?? []}
        picture={picture}
        isNamedTogether={Boolean(label)}
      />
      {label && (
        <g aria-label={label} {...(supportSelect !== false && drawnButton(open))}>
          <rect className="ring" x={2} y={height - 12} width={width - 4} height={11} rx={2} />
          <text x={width / 2} y={height - 3} textAnchor="middle">
            {label}
          </text>
        </g>
      )}
    </g>
  );
}
