import { useMineStore } from '@/store'

/** For what works for a user and a company: the developers' pages also open without. */
export const signedIn = (open: () => unknown) => async () => {
  const mine = useMineStore()
  if (!mine.isUserLoaded) await mine.userInfoAjax()
  await open()
}
