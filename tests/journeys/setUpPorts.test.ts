import { expect, test } from 'vitest';
import { ReplyCode } from '../../web/veskos/foundation/enums/replyCodes';
import { OnOff, TestPatternType } from '../../web/veskos/foundation/enums/screen';
import { openPage } from '../support/operator';
import { toolButton } from '../support/show/layerVerbs';

const A = 'SIM30006A';

/** A technician sees that a projector gets a picture, and lets the operator switch it off from the show. */
test('an output sends a test pattern, and a stored command for its projector goes out from Operate', async () => {
  const { page, service, click, text, until, goTo, chooseFromMenu } = await openPage('/device', {
    widthPx: 1600,
    heightPx: 1000,
  });
  const device = () => service.state.devices[A] ?? expect.unreachable();
  await click('[data-interface="103"] button');
  await click('.attribute-panel [data-tester--id="device-attribute-effect"]');
  await click('.attribute-panel [role=switch][aria-label="Test pattern"]');
  const readPattern = () => device().interfaceList.find(({ interfaceId }) => interfaceId === 103)?.testPattern;
  await expect.poll(readPattern).toMatchObject({ enable: OnOff.on, type: TestPatternType.colorBars });

  await click('[data-interface="321"] button');
  await text('.attribute-panel').toContain('COM Properties');

  await click('::-p-xpath(//button[contains(., "New Command")])');
  const type = async (label: string, words: string) => {
    await page.locator(`.serial-command-form input[aria-label=${label}]`).click({ count: 3 });
    await page.keyboard.type(words);
  };
  const save = () => click('.serial-command-form .ant-btn-primary:enabled');
  await type('Name', 'Projector off');
  await type('Content', '0x0A');
  await save();
  await text('.serial-command-form [role=alert]').toContain('in hexadecimal format');
  await type('Content', '0A 1b FF');
  service.faults.add({ kind: 'refusal', endpoint: 'POST device/central-cmd', code: ReplyCode.badParameter, times: 1 });
  await save();
  await text('.serial-command-form [role=alert]').toContain('refused');
  await save();
  await text('.serial-commands').toContain('Projector off');
  await until('.attribute-panel:not(:has(.serial-command-form))');

  await goTo('/editor');
  await chooseFromMenu(toolButton('Send command'), 'Projector off');
  await text('.toast').toContain('Sent: Projector off');
  expect(device().sentCommands).toEqual(['0A 1b FF']);
});
