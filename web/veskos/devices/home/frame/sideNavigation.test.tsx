// @vitest-environment happy-dom
import { fireEvent, render, screen } from '@testing-library/react';
import { MemoryRouter, useLocation } from 'react-router';
import { expect, test } from 'vitest';
import { useDeviceListStore } from '../../../api/stores/deviceListStore';
import { createAtom } from '../../../foundation/stores/atom';
import type { DeviceRecord } from '../../../foundation/types/device';
import { SideNavigation } from './SideNavigation';

const Path = () => <output>{useLocation().pathname}</output>;

test('an entry without a page opens what it is about on its page, and folds it only there', () => {
  useDeviceListStore.setState({ deviceList: [{ sn: 'A' } as DeviceRecord] });
  const isOpen = createAtom('test-open', true);
  render(
    <MemoryRouter initialEntries={['/device']}>
      <SideNavigation
        items={[
          { key: 'x', localeKey: 'common-nav-scense', icon: 'nav-screens', toggle: { route: '/editor', isOpen } },
        ]}
      />
      <Path />
    </MemoryRouter>,
  );
  const press = () => {
    fireEvent.click(screen.getByRole('button'));
    return [screen.getByRole('status').textContent, isOpen.get()];
  };
  expect(press()).toEqual(['/editor', true]);
  expect(press()).toEqual(['/editor', false]);
  expect(press()).toEqual(['/editor', true]);
});
