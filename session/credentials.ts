export interface AuthCredentials {
  token: string | null;
  userId: string | null;
}

let credentials: AuthCredentials = { token: null, userId: null };

export function setAuthCredentials({ token, userId }: AuthCredentials) {
  credentials = { token, userId };
}

export function getAuthCredentials(): AuthCredentials {
  return { ...credentials };
}

export function clearAuthCredentials() {
  credentials = { token: null, userId: null };
}
