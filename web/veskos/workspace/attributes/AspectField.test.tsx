import '../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { B, select, startLiveLayers } from '../../../../tests/support/liveLayers';
import * as placementFeatures from '../../device/capabilities/placementFeatures';
import { LayerAspectRatio } from '../../foundation/enums/layer';
import { readDeviceXml } from '../../foundation/stores/readDeviceSections';
import { AspectField } from './AspectField';

afterEach(cleanup);

test('layers of several devices are offered the ratios that each of the devices has', async () => {
  const { OneToOne, FourToThree, SixteenToNine } = LayerAspectRatio;
  await startLiveLayers();
  vi.spyOn(placementFeatures, 'readAspectRatioModes').mockImplementation((description) =>
    description === readDeviceXml(B) ? [OneToOne, SixteenToNine] : [FourToThree, SixteenToNine],
  );
  select('Keynote', 'Panel');
  render(<AspectField obstacleId={undefined} />);
  fireEvent.mouseDown(screen.getByRole('combobox'));
  const offered = [...document.querySelectorAll('.ant-select-item-option')].map(({ textContent }) => textContent);
  expect(offered).toEqual(['16:9']);
});
