import { Checkbox } from 'antd';
import { useNavigate } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { linkGroupingAtom, newLinkGroupAtom, toggleMember } from '../../../device/link/linkGrouping';
import { listLinkCandidates, maxCountOfLink } from '../../../device/link/linkGroups';
import { ROUTES } from '../../../foundation/config/routes';
import { colon } from '../../../foundation/messages/colon';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { useAtomValue } from '../../../foundation/stores/useAtomValue';
import { useDeviceValue } from '../../../foundation/stores/useDeviceValue';
import { IconButton } from '../../../foundation/ui/IconButton';
import { useFormatMessage } from '../../../foundation/ui/PageLanguage';

/**
 * The tools in the list of devices that make a Link group: the devices are ticked there, and then named in the editor.
 */
export function LinkGroupingTools() {
  const formatMessage = useFormatMessage();
  const navigate = useNavigate();
  const ticked = useAtomValue(linkGroupingAtom);
  const hasEnough = useDeviceListStore(({ deviceList }) => deviceList.length >= maxCountOfLink);

  function finish(): void {
    newLinkGroupAtom.set(ticked);
    linkGroupingAtom.set(undefined);
    void navigate(ROUTES.linkSetting, { replace: true });
  }

  if (!ticked) {
    return (
      <IconButton
        id="group-devices"
        icon="settings-link"
        label={formatMessage({ id: 'link-group-add' })}
        disabled={!hasEnough}
        onClick={() => linkGroupingAtom.set(listSelectedCandidates())}
      />
    );
  }
  const isFull = ticked.length === maxCountOfLink;
  return (
    <>
      <IconButton
        id="cancel-grouping"
        icon="icon-close-line"
        label={formatMessage({ id: 'link-grouping-cancel' })}
        onClick={() => linkGroupingAtom.set(undefined)}
      />
      <IconButton
        id="finish-grouping"
        icon="icon-check-line"
        label={formatMessage({ id: 'link-grouping-finish' })}
        title={isFull ? undefined : formatMessage({ id: 'link-group-needs-two' })}
        disabled={!isFull}
        onClick={finish}
      />
    </>
  );
}

/** Gives the devices to begin with: those that are selected in the list, when there are several that can be linked. */
function listSelectedCandidates(): string[] {
  const { deviceList, selectedDeviceSN } = useDeviceListStore.getState();
  const candidates = listLinkCandidates(deviceList).filter(
    ({ sn, disabled }) => !disabled && selectedDeviceSN.includes(sn),
  );
  return candidates.length === maxCountOfLink ? candidates.map(({ sn }) => sn) : [];
}

/** The box that ticks a device for a group. Only a device that is in no group and can be linked has one. */
export function LinkGroupingBox({ sn, name }: { sn: string; name: string }) {
  const ticked = useAtomValue(linkGroupingAtom);
  return ticked && <Candidate sn={sn} name={name} ticked={ticked} />;
}

function Candidate({ sn, name, ticked }: { sn: string; name: string; ticked: readonly string[] }) {
  const formatMessage = useFormatMessage();
  // The description is followed, because the device's abilities are known only once that is there.
  useDeviceValue(sn, DeviceStoreKey.xml, (description) => description);
  const [candidate] = useDeviceListStore(
    useShallow(({ deviceList }) => deviceList.filter((device) => device.sn === sn)),
  ).flatMap((device) => listLinkCandidates([device]));
  if (!candidate || candidate.disabled) return null;
  return (
    <Checkbox
      className="grouping"
      aria-label={`${formatMessage({ id: 'link-group-add' })}${colon()}${name}`}
      checked={ticked.includes(sn)}
      onChange={() => linkGroupingAtom.set(toggleMember(ticked, sn))}
    />
  );
}
