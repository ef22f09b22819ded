/** Whether `Animated` can run its moves outside the script. */
export const HAS_NATIVE_DRIVER: boolean = true;
