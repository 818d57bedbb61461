/** A larger file is never applied to cabinets: none of theirs comes near. */
export const MAX_CABINET_FILE_MB = 200;
export const MAX_CABINET_FILE_BYTES = MAX_CABINET_FILE_MB * 1024 ** 2;
