import type { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';

export interface UploadedFile {
  /** The name of its part in the form. */
  field: string;
  name: string;
  size: number;
  md5: string;
  /** Absent for a file that is too large to keep, such as a firmware package. */
  bytes?: Uint8Array;
}

export interface Form {
  fields: Record<string, string>;
  files: UploadedFile[];
}

/** A request, free of the way it came. */
export interface Command {
  /** Method and path below "/vesko/v1/", such as "GET node/summary". */
  name: string;
  query: URLSearchParams;
  /** Names in lower case. `ip` and `port` name the device. */
  headers: Record<string, string | undefined>;
  body?: unknown;
  form?: Form;
}

export interface Reply {
  code: number;
  message: string;
  data: unknown;
}

/** Sent as it is, without a reply record around it. */
export interface FileReply {
  bytes: Uint8Array;
  contentType: string;
}

/** The request that a report answers. */
export interface Cause {
  seq: number;
  source: string;
}

export interface Report {
  tag: DeviceReportTag;
  header: Cause & { sn: string };
  body: unknown;
}
