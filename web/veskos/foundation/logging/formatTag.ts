/** Gives the tag of a report as logs show it: in hexadecimal, like the members of `DeviceReportTag`. */
export const formatTag = (tag = 0): string => `0x${tag.toString(16).toUpperCase().padStart(6, '0')}`;
