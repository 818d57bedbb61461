/** The largest file that is applied to cabinets. None of theirs comes near this size. */
export const MAX_CABINET_FILE_MB = 200;
export const MAX_CABINET_FILE_BYTES = MAX_CABINET_FILE_MB * 1024 ** 2;
