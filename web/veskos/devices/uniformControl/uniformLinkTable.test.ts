/*
 * Checks the order and the links of the table by drawing both the cabling and the result as short
 * strings. In a cabling, `BA` means that B is fed by A. In a result, each device is followed by
 * the sign of its link and, in the chain of the primary device, by the sign of its role.
 */
import { expect, test } from 'vitest';
import { ModelId } from '../../foundation/enums/device';
import { DeviceLinkType, LinkNodeRole, PtpStatus } from '../../foundation/enums/synchronisation';
import { buildUniformLinkTable } from './uniformLinkTable';

const LINK_SIGNS = { [DeviceLinkType.noLink]: '', [DeviceLinkType.nextLink]: '>', [DeviceLinkType.circleLink]: '^' };
const ROLE_SIGNS = { [LinkNodeRole.noNode]: '-', [LinkNodeRole.majorNode]: '*', [LinkNodeRole.slaveNode]: '+' };

/**
 * Draws the table for a cabling in which each device is a letter with the one before it. Its address ends with its
 * place in `order`.
 */
function draw(cabling: string, primary = '', order = 'ABCDEF'): string {
  const ipOf = (name: string) => `10.0.0.${order.indexOf(name) + 1}`;
  const candidates = cabling.split(' ').map(([name = '', previous]) => ({
    sn: name,
    ip: ipOf(name),
    deviceName: name,
    modelId: ModelId.Fyrn3,
    ptpStatus: PtpStatus.locked,
    previousDeviceIps: previous ? [ipOf(previous)] : [],
  }));
  return buildUniformLinkTable(candidates, primary)
    .map(
      ({ sn, linkType, nodeInfo }) =>
        `${sn}${LINK_SIGNS[linkType]}${nodeInfo === undefined ? '' : ROLE_SIGNS[nodeInfo]}`,
    )
    .join(' ');
}

// In the last case the walk up from C never ends by itself. With three devices it stops after four
// steps, which gives the four rows before C.
test.for([
  ['a chain', 'A BA CB', '', 'A> B> C'],
  ['the same from its end', 'CB BA A', '', 'A> B> C'],
  ['the same from both ends', 'A CB BA', '', 'A> B> C'],
  ['a chain with its primary device in the middle', 'A BA CB', 'B', 'B>* C+ A^-'],
  ['devices that are not cascaded', 'C BX A', 'A', 'A* C B'],
  ['a second chain before those', 'F DC C BA A', '', 'A> B C> D F'],
  ['a device that feeds itself', 'AA', '', 'A^'],
  ['cables that lead round without coming back', 'CB BD DB', '', 'D> B> D> B> C'],
] as const)('%s', ([, cabling, primary, expected]) => {
  expect(draw(cabling, primary)).toBe(expected);
});

test('a ring begins at its lowest address, or at its primary device', () => {
  expect(draw('AC BA CB', '', 'BCA')).toBe('B> C> A^');
  expect(draw('AC BA CB', 'C', 'BCA')).toBe('C>* A>+ B^+');
});
