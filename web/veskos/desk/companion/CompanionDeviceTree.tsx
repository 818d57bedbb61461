/*
 * Shows the devices as an antd tree with two ways of use: a flat list in which a click picks one
 * device, or, while editing, a group with boxes. The tree holds neither choice itself; both come
 * from pluginManagerStore and go back there through onSelect and onCheck. The upgrade results in
 * plugInModel lock the boxes of devices that are being upgraded.
 */
import { Tree, type TreeDataNode } from 'antd';
import { useStore } from 'zustand';
import { PluginUpgradeState } from '../../foundation/enums/plugins';
import { useFormatMessage } from '../../foundation/ui/PageLanguage';
import { plugInModel } from '../stores/plugInModel';
import { CompanionDeviceItem } from './CompanionDeviceItem';
import type { CompanionDevice } from './companionDevices';
import { pluginManagerStore, selectCompanionDevice } from './pluginManager';

/**
 * The key of the group node, which shares one key space with the serial numbers. It must be
 * filtered out of the checked keys, or it would be kept as if it were a device.
 */
const ALL = 'select-all';

/** The devices of a tab. While several can be chosen, they stand below one box for all. */
export function CompanionDeviceTree({ devices }: { devices: readonly CompanionDevice[] }) {
  const formatMessage = useFormatMessage();
  const { isEditing, currentSn, checkedSns } = useStore(pluginManagerStore);
  const upgrades = useStore(plugInModel, ({ plugInUpgradeResult }) => plugInUpgradeResult);
  const isUpgrading = (sn: string) =>
    upgrades.some((one) => one.sn === sn && one.result === PluginUpgradeState.upgrade);

  const nodes: TreeDataNode[] = devices.map((device) => ({
    key: device.sn,
    title: <CompanionDeviceItem device={device} isEditing={isEditing} />,
    disableCheckbox: isUpgrading(device.sn),
  }));
  // The key changes with isEditing, so React builds a new tree for each mode instead of carrying
  // inner state across. expandedKeys is fixed and has no handler, so the group stays open.
  return (
    <Tree
      key={String(isEditing)}
      className="companion-tree"
      blockNode
      checkable={isEditing}
      selectable={!isEditing}
      treeData={isEditing ? [{ key: ALL, title: formatMessage({ id: 'select-all' }), children: nodes }] : nodes}
      expandedKeys={[ALL]}
      selectedKeys={currentSn ? [currentSn] : []}
      checkedKeys={[...checkedSns]}
      onSelect={(_, { node }) => selectCompanionDevice(String(node.key))}
      onCheck={(_, { checkedNodes }) =>
        pluginManagerStore.setState({
          checkedSns: checkedNodes.map(({ key }) => String(key)).filter((key) => key !== ALL),
        })
      }
    />
  );
}
