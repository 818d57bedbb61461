/*
 * Renders the cards of simulated devices from a live console and checks what belongs to which
 * card. One test shares an input between two devices, the other puts two cards into one slot. Both
 * change the device data through the program's own commands and stores, then read the page as an
 * operator would see it.
 */
import '../../../../../tests/support/drawnInProcess';
import { cleanup, fireEvent, render } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startLiveConsole } from '../../../../../tests/support/liveConsole';
import { getLinkedInterfaces } from '../../../device/connectors/deviceInputs';
import { deviceManager } from '../../../device/core/DeviceManager';
import { handleEditConfirm, shareLinkSources } from '../../../device/link/linkGroupCommands';
import { NO_LINK_GROUP } from '../../../device/link/linkGroupStore';
import { BoardModelId } from '../../../foundation/enums/device';
import { LocaleId } from '../../../foundation/messages/localeId';
import { DeviceStoreKey } from '../../../foundation/stores/deviceStoreKey';
import { PageLanguageProvider, setPageLanguage } from '../../../foundation/ui/PageLanguage';
import { lastDeviceClickAtom } from '../../attributes/deviceClick';
import { SubcardPanel } from '../../attributes/SubcardPanel';
import { DeviceCards } from './DeviceCards';

const [A, B] = ['SIM30006A', 'SIM30006B'];

test('an input that another switcher shares is none of the own cards', async () => {
  await startLiveConsole();
  onTestFinished(cleanup);
  setPageLanguage(LocaleId.enUS);
  const { container } = render(<DeviceCards sn={B} />, { wrapper: PageLanguageProvider });
  const before = container.textContent;
  // Proves that cards were drawn at all. The component renders nothing without cards, and two
  // empty texts would match in the comparison at the end.
  expect(before).toMatch(/\d/);
  await handleEditConfirm({
    linkName: 'Stage',
    isEdit: false,
    currentGroupName: '',
    selectedLinkInfo: NO_LINK_GROUP,
    selectedDevices: [A, B].map((sn) => ({ sn })),
    onSuccess() {},
  });
  // The shared input must first show up among B's interfaces, or the unchanged text would prove
  // nothing.
  await shareLinkSources([1], A);
  await expect.poll(() => getLinkedInterfaces(B)).toHaveLength(1);
  // Something that must not appear cannot be polled for, so this leaves time for a late render
  // before the text is compared.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(container.textContent).toBe(before);
});

test('where a card sits on another, each has its own connectors and settings', async () => {
  await startLiveConsole();
  vi.stubGlobal('localStorage', window.localStorage);
  onTestFinished(() => void vi.unstubAllGlobals());
  onTestFinished(cleanup);
  // The atom lives outside the component, so the click would otherwise reach into later tests.
  onTestFinished(() => lastDeviceClickAtom.set(undefined));
  setPageLanguage(LocaleId.enUS);
  const slot = 1;
  // Puts a second card without connectors before the real one in the same slot. Slot number alone
  // then no longer tells the two apart.
  deviceManager.changeDeviceSection(A, DeviceStoreKey.subcardList, (cards) =>
    cards.flatMap((card) =>
      card.slotId === slot ? [{ ...card, modelId: BoardModelId._31488, connectors: [] }, card] : card,
    ),
  );
  const { container } = render(<DeviceCards sn={A} />, { wrapper: PageLanguageProvider });
  // A card without connectors has no timing, and must not show that as a size of zero.
  expect(container.textContent).not.toMatch(/\b0 × 0\b/);
  const [lower = expect.unreachable(), upper = expect.unreachable()] = container.querySelectorAll(
    `[data-slot="${slot}"]`,
  );
  // The connectors stay with the real card and are not repeated on the one that shares its slot.
  expect([lower, upper].map((card) => card.querySelectorAll('li').length > 0)).toEqual([false, true]);

  // `name` is the button of the upper card, which is clicked; `other` belongs to the lower one and
  // serves as the contrast.
  const [other, name] = [lower, upper].map((card) => card.querySelector('h3 button') ?? expect.unreachable());
  fireEvent.click(name ?? expect.unreachable());
  const { payload } = lastDeviceClickAtom.get() ?? expect.unreachable();
  // The panel gets exactly what the click stored, so its heading shows whether the payload leads
  // to the right card.
  const panel = render(<SubcardPanel {...payload} />, { wrapper: PageLanguageProvider });
  expect(panel.container.querySelector('h2')?.textContent).toContain(name?.textContent);
  expect(name?.textContent).not.toBe(other?.textContent);
  // Both buttons stand for the same slot, yet only the clicked one may be pressed.
  expect([other, name].map((button) => button?.getAttribute('aria-pressed'))).toEqual(['false', 'true']);
});
