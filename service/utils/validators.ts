export const EmailRegx = /^[a-zA-Z0-9_+&*-]+(?:\.[a-zA-Z0-9_+&*-]+)*@(?:[a-zA-Z0-9-]+\.)+[a-zA-Z]{2,7}$/;

export const validateEmail = (text?: string | null) => Boolean(text) && EmailRegx.test(text!);

/** One-time codes have six digits. */
export const validateValidateCode = (text?: string | null) => /^[0-9]{6}$/.test(text ?? '');
