import { getApp } from '#app/data/apps/db-apps.ts'

/** The types of spoken records that the timeline leaves out. */
export const getVoiceSayApps = () => getApp(90)?.getSubApps() ?? []
