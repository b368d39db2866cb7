import { useMineStore } from '@/store'

/** For pages that need the user record. The developers' pages open before it has loaded. */
export const signedIn = (open: () => unknown) => async () => {
  const mine = useMineStore()
  if (!mine.isUserLoaded) await mine.userInfoAjax()
  await open()
}
