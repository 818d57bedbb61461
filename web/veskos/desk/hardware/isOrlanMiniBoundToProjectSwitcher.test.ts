import { expect, test } from 'vitest';
import { useDeviceListStore } from '../../api/stores/deviceListStore';
import { OrlanMiniControlModel } from '../../api/stores/miniControlStore';
import { isOrlanMiniBoundToProjectSwitcher } from './isOrlanMiniBoundToProjectSwitcher';

test.for([
  ['mini', 'A', true, true],
  ['mini', 'A', false, false],
  ['mini', 'elsewhere', true, false],
  [undefined, 'A', true, false],
] as const)('%s on switcher %s, bound to this computer: %s', ([sn, deviceSn, bindingStatus, isBound]) => {
  useDeviceListStore.setState({ deviceList: [{ sn: 'A' }] as never });
  OrlanMiniControlModel.setState({
    miniBindingConfigMap: { mini: { switcherBinding: { deviceSn }, pcBinding: { bindingStatus } } },
  });
  expect(isOrlanMiniBoundToProjectSwitcher(sn)).toBe(isBound);
});
