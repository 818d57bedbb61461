import type { DeviceReportTag } from '../../web/veskos/foundation/enums/reportTags';

export interface UploadedFile {
  /** The name of the file's part in the form. */
  field: string;
  name: string;
  size: number;
  md5: string;
  /** The content, which is absent for a file that is too large to keep, such as a firmware package. */
  bytes?: Uint8Array;
}

export interface Form {
  fields: Record<string, string>;
  files: UploadedFile[];
}

/** A request, whichever way it came. */
export interface Command {
  /** The method, and the path below "/vesko/v1/", such as "GET node/summary". */
  name: string;
  query: URLSearchParams;
  /** The headers, with names in lower case. `ip` and `port` name the device. */
  headers: Record<string, string | undefined>;
  body?: unknown;
  form?: Form;
}

export interface Reply {
  code: number;
  message: string;
  data: unknown;
}

/** A file as the reply, which is sent as it is, without a reply record around it. */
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
