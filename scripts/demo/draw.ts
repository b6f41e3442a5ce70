/*
 * Draws every sample scene in each light with a browser and saves the screenshots as JPEG files,
 * named by scene and light.
 */
import { chromium } from 'playwright-core'
import { findBrowser } from '#tests/support/installed-browser.ts'
import { draw, lights, scenes } from '#app/platform/photos/sample-scenes.ts'

/**
 * The keys must also exist in lights.
 */
const sizes = { morning: { width: 1080, height: 810 }, evening: { width: 810, height: 1080 } }
const page = `<style>body { margin: 0 } svg { display: block; width: 100vw; height: 100vh }</style>`

const browser = await chromium.launch({ executablePath: findBrowser() })
for (const [time, viewport] of Object.entries(sizes)) {
  const tab = await browser.newPage({ viewport })
  for (const scene of Object.keys(scenes)) {
    // Makes the drawing cover the whole viewport, cutting off what sticks out, instead of leaving
    // empty margins.
    const picture = draw(scene, lights[time]!).replace('<svg', '<svg preserveAspectRatio="xMidYMid slice"')
    await tab.setContent(page + picture)
    const path = `${import.meta.dirname}/pictures/${scene}-${time}.jpg`
    await tab.screenshot({ path, type: 'jpeg', quality: 78 })
  }
}
await browser.close()
