/** An IP address as a number, by which devices are put in order. One that is not known comes first. */
export const toIpNumber = (ip = '') => ip.split('.').reduce((number, part) => number * 256 + Number(part), 0);
